import { mdiMenuDown } from '@mdi/js';
import { useId, useRef } from 'react';
import { inOwnDirection, listed } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { labelled } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { Option } from '../fields/option.ts';
import { Icon } from '../icon.tsx';
import { openMenuProvider } from '../menu/open-menu.ts';
import styles from './chip.module.css';

interface FilterMenuProps<T> {
  /** The name of the filter. The chosen value is shown after it. */
  label: string;
  options: readonly Pick<Option<T>, 'value' | 'label'>[];
  /** The first entry, which removes the filter. */
  noneLabel: string;
  testId?: string;
}

/**
 * A filter with at most one value, for lists that are too long for chips. Nothing is shown if there are no options.
 *
 *     <FilterMenu label={t(supplier)} options={suppliers} value={filter.supplierId} onChange={setSupplier} noneLabel={t(none)} />
 */
export function FilterMenu<T extends string>({
  value,
  onChange,
  ...menu
}: FilterMenuProps<T> & { value: T | undefined; onChange: (value: T | undefined) => void }) {
  return <Menu {...menu} isChosen={(option) => option === value} onPick={onChange} />;
}

/**
 * A filter with any number of values. Each press adds or removes one.
 *
 *     <FiltersMenu label={t(method)} options={methods} selected={filter.methods} onChange={setMethods} noneLabel={t(all)} />
 */
export function FiltersMenu<T extends string>({
  selected,
  onChange,
  ...menu
}: FilterMenuProps<T> & { selected: ReadonlySet<T>; onChange: (selected: ReadonlySet<T>) => void }) {
  function pick(value: T | undefined) {
    const next = new Set(value === undefined ? [] : selected);
    if (value !== undefined && !next.delete(value)) next.add(value);
    onChange(next);
  }
  return <Menu {...menu} isChosen={(option) => selected.has(option)} onPick={pick} />;
}

interface MenuProps<T> extends FilterMenuProps<T> {
  isChosen: (value: T) => boolean;
  /** Called with `undefined` when the filter is removed. */
  onPick: (value: T | undefined) => void;
}

function Menu<T extends string>({ label, options, noneLabel, testId, isChosen, onPick }: MenuProps<T>) {
  const t = useText();
  const id = useId();
  const container = useContainer();
  const isOpen = useWatch(openMenuProvider)?.id === id;
  const chip = useRef<HTMLButtonElement>(null);
  if (options.length === 0) return null;
  function pick(value: T | undefined) {
    onPick(value);
    // Once something is chosen, the chip moves to the start of its line, which may be scrolled.
    requestAnimationFrame(() => chip.current?.parentElement?.scrollTo({ left: 0, behavior: 'smooth' }));
  }
  const chosen = options.filter(({ value }) => isChosen(value));
  const values = listed(chosen.map((option) => option.label));
  const none = {
    label: noneLabel,
    checked: chosen.length === 0,
    onPress: () => pick(undefined),
    testId: 'tvx-filter.none',
  };
  const others = options.map((option) => ({
    label: option.label,
    checked: isChosen(option.value),
    onPress: () => pick(option.value),
    testId: `tvx-filter.${option.value}`,
  }));
  return (
    <button
      ref={chip}
      type="button"
      className={chosen.length > 0 ? `${styles.chip} ${styles.chosen}` : styles.chip}
      onClick={({ currentTarget: anchor }) =>
        container.set(openMenuProvider, { id, actions: [none, ...others], anchor })
      }
      aria-haspopup="menu"
      aria-expanded={isOpen}
      data-testid={testId}
    >
      {chosen.length > 0 ? <span>{t(labelled, { label, value: inOwnDirection(values) })}</span> : label}
      <Icon path={mdiMenuDown} size={18} />
    </button>
  );
}
