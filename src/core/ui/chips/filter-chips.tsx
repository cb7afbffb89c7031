import type { Option } from '../fields/option.ts';
import { Chip } from './chip.tsx';
import { ChipGroup } from './chip-group.tsx';

interface FilterChipsProps<T> {
  options: readonly Pick<Option<T>, 'value' | 'label' | 'icon'>[];
  /** Shown before the chips. */
  label?: string;
  /** Only screen readers get the label. For chips that make clear by themselves what they choose. */
  labelHidden?: boolean;
  testId?: string;
}

/**
 * Filters that can be combined.
 *
 *     <FilterChips label={t(views)} options={viewOptions} selected={filter.views} onChange={setViews} />
 */
export function FilterChips<T extends string>({
  selected,
  onChange,
  ...group
}: FilterChipsProps<T> & { selected: ReadonlySet<T>; onChange: (selected: Set<T>) => void }) {
  function toggle(value: T) {
    const next = new Set(selected);
    if (!next.delete(value)) next.add(value);
    onChange(next);
  }
  return <Chips {...group} isSelected={(value) => selected.has(value)} onToggle={toggle} />;
}

/**
 * A filter with at most one value. Pressing the selected chip again turns the filter off.
 *
 *     <ChoiceChips label={t(category)} options={categories} value={filter.category} onChange={setCategory} />
 */
export function ChoiceChips<T extends string>({
  value: selected,
  onChange,
  ...group
}: FilterChipsProps<T> & { value: T | undefined; onChange: (value: T | undefined) => void }) {
  return (
    <Chips
      {...group}
      isSelected={(value) => value === selected}
      onToggle={(value) => onChange(value === selected ? undefined : value)}
    />
  );
}

function Chips<T extends string>({
  options,
  label,
  labelHidden,
  testId,
  isSelected,
  onToggle,
}: FilterChipsProps<T> & { isSelected: (value: T) => boolean; onToggle: (value: T) => void }) {
  return (
    <ChipGroup label={label} labelHidden={labelHidden} scrolls testId={testId}>
      {options.map(({ value, label, icon }) => (
        <Chip
          key={value}
          label={label}
          icon={icon}
          selected={isSelected(value)}
          onToggle={() => onToggle(value)}
          testId={`tvx-filter.${value}`}
        />
      ))}
    </ChipGroup>
  );
}
