import { type InputHTMLAttributes, type ReactNode, type Ref, useId, useState } from 'react';
import { cleanedText } from '#core/data/cleaned-text.ts';
import { useText } from '#core/l10n/language.ts';
import { Icon } from '../icon.tsx';
import { tooManyCharacters } from './field-errors.ts';
import { FieldLabel } from './field-label.tsx';
import { FieldMessage } from './field-message.tsx';
import styles from './text-field.module.css';
import { takeBack, writeInPlace } from './write-in-place.ts';

export interface TextFieldProps {
  label: string;
  value: string;
  onChange: (value: string) => void;
  /** What is wrong with the value; it takes the place of the helper text. */
  error?: string | undefined;
  /** Something is wrong that is said elsewhere. */
  isInvalid?: boolean;
  helper?: string | undefined;
  placeholder?: string;
  /** Grows with what is written, from this many lines on. */
  lines?: number;
  icon?: string;
  /** Stands before the value, once there is one: a currency. */
  start?: ReactNode;
  /** Stands behind the value: a unit, a button. */
  end?: ReactNode;
  /** Hides the label from sight, as in a search field; it is still read out. */
  hideLabel?: boolean;
  /** Marks the label: the value must not be empty. */
  required?: boolean;
  disabled?: boolean;
  readOnly?: boolean;
  autoFocus?: boolean;
  /** Nothing goes in that makes the text longer; a pasted text is not cut, but told of. */
  maxLength?: number;
  type?: 'text' | 'password' | 'email' | 'tel' | 'search';
  /** Hides the characters as a password does, without the browser offering to remember them. */
  masked?: boolean;
  inputMode?: InputHTMLAttributes<HTMLInputElement>['inputMode'];
  autoComplete?: string;
  /** What a phone's keyboard writes in capitals by itself. */
  autoCapitalize?: 'words' | 'none';
  /** Off for what must not be sent anywhere to be checked. */
  spellCheck?: boolean;
  /**
   * `ltr` for what is written in Latin order in every language: amounts, phone numbers, codes. Several lines with a
   * direction of their own also begin on their own side.
   */
  dir?: 'ltr' | 'rtl' | 'auto';
  /**
   * Sets the value as figures, which end at the same edge in every field. What is typed first replaces them, and no
   * barcode scanner types into them.
   */
  figures?: boolean;
  /** The characters that a code or a phone number can have; others are left out. Without them, a number would be another. */
  accept?: RegExp;
  /** Of a text that has direction marks by intention, such as a message with a number in it. */
  keepsMarks?: boolean;
  /** How what is typed is written, such as in Latin digits. */
  write?: (typed: string) => string;
  ref?: Ref<HTMLInputElement & HTMLTextAreaElement>;
  onFocus?: () => void;
  onBlur?: () => void;
  /** In place of saving the form around it. */
  onEnter?: () => void;
  testId?: string;
}

/**
 * A line or several of text.
 *
 *     <TextField label={t(texts.name)} value={name} onChange={setName} error={errors.name} />
 */
export function TextField(props: TextFieldProps) {
  const t = useText();
  const { label, value, onChange, helper, placeholder, lines = 1, icon, end, hideLabel } = props;
  const { maxLength = Number.POSITIVE_INFINITY } = props;
  const [isFull, setFull] = useState(false);
  const error = props.error ?? (isFull ? t(tooManyCharacters, { count: maxLength }) : undefined);
  const written = (typed: string) => {
    const { accept, write = String, keepsMarks } = props;
    const text = keepsMarks ? typed : cleanedText(typed);
    return write(accept ? [...text].filter((character) => accept.test(character)).join('') : text);
  };
  function change(input: HTMLInputElement | HTMLTextAreaElement) {
    const text = writeInPlace(input, written);
    // One that was too long from the start can be made shorter.
    const isTooLong = text.length > Math.max(maxLength, value.length);
    setFull(isTooLong);
    if (isTooLong) takeBack(input, value);
    else onChange(text);
  }
  const id = useId();
  const isInvalid = error !== undefined || props.isInvalid === true;
  const Control = lines > 1 ? 'textarea' : 'input';
  const box = [
    styles.box,
    isInvalid && styles.invalid,
    props.disabled && styles.disabled,
    lines > 1 && styles.multiline,
    hideLabel && styles.unlabelled,
  ];
  return (
    <div className={styles.field}>
      <div className={box.filter(Boolean).join(' ')} style={icon ? { '--label-start': '36px' } : undefined}>
        {icon && <Icon path={icon} />}
        {props.start && <span className={styles.start}>{props.start}</span>}
        <Control
          id={id}
          ref={props.ref}
          className={[styles.control, props.figures && styles.figures, props.masked && styles.masked]
            .filter(Boolean)
            .join(' ')}
          value={value}
          // Taken out only afterwards, a wrong character would have replaced what was selected.
          onBeforeInput={(event) => {
            if (event.data && !written(event.data)) event.preventDefault();
          }}
          onChange={(event) => change(event.target)}
          onFocus={(event) => {
            if (props.figures) event.target.select();
            props.onFocus?.();
          }}
          onBlur={() => {
            setFull(false);
            props.onBlur?.();
          }}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || event.nativeEvent.isComposing || !props.onEnter) return;
            event.preventDefault();
            props.onEnter();
          }}
          // The empty placeholder tells the style sheet whether there is text.
          placeholder={placeholder ?? ' '}
          disabled={props.disabled}
          readOnly={props.readOnly}
          autoFocus={props.autoFocus}
          inputMode={props.inputMode}
          autoComplete={props.autoComplete ?? 'off'}
          autoCapitalize={props.autoCapitalize}
          spellCheck={props.spellCheck}
          // What is typed runs in its own direction: the dot of a French sentence stands at its end in Arabic too.
          dir={props.dir ?? (value === '' ? undefined : 'auto')}
          aria-label={hideLabel ? label : undefined}
          aria-invalid={isInvalid}
          aria-required={props.required}
          aria-describedby={(error ?? helper) ? `${id}-message` : undefined}
          data-figures={props.figures}
          data-testid={props.testId}
          {...(lines > 1
            ? { style: { minHeight: `calc(${lines}lh + 24px)` } }
            : { type: props.type ?? 'text' })}
        />
        {!hideLabel && (
          <label htmlFor={id} className={styles.label}>
            <FieldLabel text={label} required={props.required} />
          </label>
        )}
        {end}
      </div>
      <FieldMessage id={`${id}-message`} error={error} helper={helper} />
    </div>
  );
}
