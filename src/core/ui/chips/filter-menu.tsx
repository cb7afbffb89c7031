import { mdiMenuDown } from '@mdi/js';
import { useId } from 'react';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { Option } from '../fields/option.ts';
import { Icon } from '../icon.tsx';
import { openMenuProvider } from '../menu/open-menu.ts';
import styles from './chip.module.css';

interface FilterMenuProps<T> {
  /** What is filtered by; the chosen value stands behind it. */
  label: string;
  options: readonly Pick<Option<T>, 'value' | 'label'>[];
  value: T | undefined;
  onChange: (value: T | undefined) => void;
  /** The first entry, which gives the filter up. */
  noneLabel: string;
  testId?: string;
}

/**
 * A filter with one value of many at most, where chips would take too much room. Nothing while there is nothing to choose.
 *
 *     <FilterMenu label={t(supplier)} options={suppliers} value={filter.supplierId} onChange={setSupplier} noneLabel={t(none)} />
 */
export function FilterMenu<T extends string>(props: FilterMenuProps<T>) {
  const { label, options, value, onChange, noneLabel, testId } = props;
  const id = useId();
  const container = useContainer();
  const isOpen = useWatch(openMenuProvider)?.id === id;
  if (options.length === 0) return null;
  const chosen = options.find((option) => option.value === value);
  const actions = [{ value: undefined, label: noneLabel }, ...options].map((option) => ({
    label: option.label,
    checked: option.value === chosen?.value,
    onPress: () => onChange(option.value),
    testId: `tvx-filter.${option.value ?? 'none'}`,
  }));
  return (
    <button
      type="button"
      className={chosen ? `${styles.chip} ${styles.chosen}` : styles.chip}
      onClick={({ currentTarget: anchor }) => container.set(openMenuProvider, { id, actions, anchor })}
      aria-haspopup="menu"
      aria-expanded={isOpen}
      data-testid={testId}
    >
      {chosen ? (
        <span>
          {label}: <bdi>{chosen.label}</bdi>
        </span>
      ) : (
        label
      )}
      <Icon path={mdiMenuDown} size={18} />
    </button>
  );
}
