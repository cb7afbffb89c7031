/*
 * Shows a field that opens a list, built on Base UI's `Select` for short lists and on its
 * `Combobox`, with a search input, for long ones. Both use the same names for their parts and take
 * the same root props, so one trigger, one popup and one way to draw an option serve both. The
 * caller keeps the chosen value; only whether the list is open is held here. A pick leaves the
 * root as a whole option, reaches `onChange` as its plain value, and returns through `value`, by
 * which the option to show is looked up.
 */
import { Combobox } from '@base-ui/react/combobox';
import { Select } from '@base-ui/react/select';
import { mdiCheck, mdiChevronDown, mdiMagnify } from '@mdi/js';
import { useContext, useId, useRef, useState } from 'react';
import { hasTyped } from '#core/data/typed-words.ts';
import { useText } from '#core/l10n/language.ts';
import { nothingToShow, search } from '#core/l10n/messages.ts';
import { useBack } from '#core/navigation/navigator.ts';
import { Icon } from '../icon.tsx';
import { rem } from '../layout/text-size.ts';
import { UserText } from '../list/user-text.tsx';
import { ModalScopeContext } from '../modal/modal-scope.ts';
import { FieldLabel } from './field-label.tsx';
import { FieldMessage } from './field-message.tsx';
import type { Option } from './option.ts';
import styles from './select-field.module.css';
import field from './text-field.module.css';

/** From this many options on, the list has a search field. */
const searchFrom = 10;

interface SelectFieldProps<T> {
  label: string;
  /**
   * A value that no option has leaves the trigger without text.
   */
  value: T | undefined;
  onChange: (value: T) => void;
  options: readonly Option<T>[];
  error?: string | undefined;
  helper?: string | undefined;
  icon?: string;
  /** Screen readers still read the label. */
  hideLabel?: boolean;
  required?: boolean;
  disabled?: boolean;
  testId?: string;
}

/**
 * A choice from a list that opens. Long lists can be searched.
 *
 *     <SelectField label={t(texts.category)} value={category} onChange={setCategory} options={categories} />
 */
export function SelectField<T>(props: SelectFieldProps<T>) {
  const { label, value, onChange, options, error, helper, icon, hideLabel, required, disabled } = props;
  const t = useText();
  const id = useId();
  const anchor = useRef<HTMLDivElement>(null);
  const isInDialog = useContext(ModalScopeContext) !== undefined;
  const [open, setOpen] = useState(false);
  // Gets a handler only while the list is open; a closed field passes `undefined`.
  useBack(open ? () => setOpen(false) : undefined);
  const searchable = options.length > searchFrom;
  // If the number of options crosses the limit later, React mounts the other kind afresh. `open`
  // survives this, as it is held outside the root.
  const Parts = searchable ? Combobox : Select;
  // `null` means that nothing is chosen. With `undefined`, the root would count as uncontrolled
  // and keep a selection of its own.
  const chosen = options.find((option) => Object.is(option.value, value)) ?? null;
  const root = {
    open,
    onOpenChange: setOpen,
    // In a dialog, a press outside the list must not close the dialog too.
    modal: isInDialog,
    items: options,
    value: chosen,
    // Tests the option, not its value, so that 0, `false` or an empty text can be chosen. A
    // reported `null` is ignored: a choice can be replaced, but not emptied.
    onValueChange: (option: Option<T> | null) => option && onChange(option.value),
    // Callers may build new option objects on each render, so the tick goes by the value and not
    // by the object.
    isItemEqualToValue: (a: Option<T>, b: Option<T>) => Object.is(a.value, b.value),
    disabled,
  };
  const box = [
    field.box,
    error !== undefined && field.invalid,
    disabled && field.disabled,
    chosen && field.raised,
  ];
  // Serves `Select` through `options.map`, and `Combobox` as the function that its list calls for
  // each option that passes the filter. The key is the value as a string, so 1 and '1' in the same
  // list would clash.
  const line = (option: Option<T>) => (
    <Parts.Item
      key={String(option.value)}
      value={option}
      disabled={option.disabled}
      className={styles.option}
      data-testid={option.testId}
    >
      {option.icon && <Icon path={option.icon} />}
      <span className={styles.words}>
        {option.label}
        {option.detail && <span className={styles.detail}>{option.detail}</span>}
      </span>
      <Parts.ItemIndicator className={styles.tick}>
        <Icon path={mdiCheck} />
      </Parts.ItemIndicator>
    </Parts.Item>
  );
  // Has to be rendered inside one of the two roots, as the parts read their state from it. The
  // popup is placed against the whole box, not the trigger, so it also lines up when there is an
  // icon.
  const content = (
    <>
      <div
        ref={anchor}
        className={box.filter(Boolean).join(' ')}
        style={icon ? { '--label-start': rem(36) } : undefined}
      >
        {icon && <Icon path={icon} />}
        <Parts.Trigger
          className={`${field.control} ${styles.trigger}`}
          aria-label={hideLabel ? label : undefined}
          aria-invalid={error !== undefined}
          aria-required={required}
          aria-describedby={(error ?? helper) ? id : undefined}
          data-testid={props.testId}
          // Typing a letter only selects in the open list. Otherwise a barcode scanner could change the value unnoticed.
          onKeyDown={(event) => {
            // Matches one character that is no space, such as 'a' or '7'. Names like 'Enter' and
            // 'ArrowDown' are longer, so these keys and the space bar keep working on the closed
            // field.
            if (!open && /^\S$/.test(event.key)) event.preventBaseUIHandler();
          }}
        >
          {chosen && <UserText lines={2}>{chosen.label}</UserText>}
        </Parts.Trigger>
        {!hideLabel && (
          <Parts.Label className={field.label}>
            <FieldLabel text={label} required={required} />
          </Parts.Label>
        )}
        <Icon path={mdiChevronDown} />
      </div>
      <Parts.Portal>
        <Parts.Positioner
          anchor={anchor}
          sideOffset={4}
          className={styles.positioner}
          {...(searchable ? {} : { alignItemWithTrigger: false })}
        >
          <Parts.Popup className={styles.popup} aria-label={label}>
            {searchable ? (
              <>
                <div className={styles.search}>
                  <Icon path={mdiMagnify} />
                  <Combobox.Input placeholder={t(search)} aria-label={t(search)} className={styles.input} />
                </div>
                <Combobox.Empty>
                  <p className={styles.empty}>{t(nothingToShow)}</p>
                </Combobox.Empty>
                <Combobox.List className={styles.list}>{line}</Combobox.List>
              </>
            ) : (
              <Select.List className={styles.list}>{options.map(line)}</Select.List>
            )}
          </Parts.Popup>
        </Parts.Positioner>
      </Parts.Portal>
    </>
  );
  // The search looks at the label alone, so words that stand only in an option's `detail` find
  // nothing.
  return (
    <div className={field.field}>
      {searchable ? (
        <Combobox.Root {...root} filter={({ label }, typed) => hasTyped(label, typed)} autoHighlight>
          {content}
        </Combobox.Root>
      ) : (
        <Select.Root {...root}>{content}</Select.Root>
      )}
      <FieldMessage id={id} error={error} helper={helper} />
    </div>
  );
}
