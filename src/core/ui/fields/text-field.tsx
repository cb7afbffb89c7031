import { type InputHTMLAttributes, type ReactNode, type Ref, useId, useState } from 'react';
import { cleanedText } from '#core/data/cleaned-text.ts';
import { useText } from '#core/l10n/language.ts';
import { Icon } from '../icon.tsx';
import { rem } from '../layout/text-size.ts';
import { tooManyCharacters } from './field-errors.ts';
import { FieldLabel } from './field-label.tsx';
import { FieldMessage } from './field-message.tsx';
import styles from './text-field.module.css';
import { takeBack, writeInPlace } from './write-in-place.ts';

export interface TextFieldProps {
  label: string;
  value: string;
  onChange: (value: string) => void;
  /** The error message, shown in place of the help text. */
  error?: string | undefined;
  /** The id of an error message that is shown elsewhere. It marks the field as wrong. */
  errorId?: string | undefined;
  helper?: string | undefined;
  placeholder?: string;
  /** The least number of lines. The field grows with the text. */
  lines?: number;
  icon?: string;
  /** Shown before the value, once there is one: a currency. */
  start?: ReactNode;
  /** Shown after the value: a unit, a button. */
  end?: ReactNode;
  /** Only screen readers get the label, as in a search field. */
  hideLabel?: boolean;
  /** Marks the label to say that a value is required. */
  required?: boolean;
  disabled?: boolean;
  readOnly?: boolean;
  autoFocus?: boolean;
  /** Input that would make the text longer is refused. A pasted text is not cut; the field says that it is too long. */
  maxLength?: number;
  /** Shows how many of the `maxLength` characters are used. */
  countsCharacters?: boolean;
  type?: 'text' | 'password' | 'email' | 'tel' | 'search';
  /** Hides the characters like a password, but the browser does not offer to remember them. */
  masked?: boolean;
  inputMode?: InputHTMLAttributes<HTMLInputElement>['inputMode'];
  autoComplete?: string;
  /** Where a phone's keyboard uses capitals by itself. */
  autoCapitalize?: 'words' | 'characters' | 'none';
  /** Turn it off for texts that must not be sent to a server for checking. */
  spellCheck?: boolean;
  /**
   * `ltr` for amounts, phone numbers and codes, which run from left to right in every language. Texts of several lines are
   * also aligned to the side where their direction starts.
   */
  dir?: 'ltr' | 'rtl' | 'auto';
  /**
   * Aligns the value like a figure. The first key replaces it, and barcode scanners cannot type into it.
   */
  figures?: boolean | 'money';
  /** The value that its dialog is about, in large type. */
  prominent?: boolean;
  /**
   * Whether a code that is scanned into it stays there. By default it does so on a page, but not in a dialog. True for the
   * number of an invoice, false for a name.
   */
  keepsCodes?: boolean;
  /** The characters that are allowed in a code or a phone number. Others are ignored as they are typed. */
  accept?: RegExp;
  /** Keeps direction marks, for texts that need them, such as a message with a number in it. */
  keepsMarks?: boolean;
  /** Rewrites the typed text, for instance with Latin digits. */
  write?: (typed: string) => string;
  ref?: Ref<HTMLInputElement & HTMLTextAreaElement>;
  onFocus?: () => void;
  onBlur?: () => void;
  /** Called for Enter, instead of saving the form. */
  onEnter?: () => void;
  testId?: string;
}

/**
 * A text field with one or several lines.
 *
 *     <TextField label={t(texts.name)} value={name} onChange={setName} error={errors.name} />
 */
export function TextField(props: TextFieldProps) {
  const t = useText();
  const { label, value, onChange, helper, placeholder, lines = 1, icon, end, hideLabel } = props;
  const { maxLength = Number.POSITIVE_INFINITY, countsCharacters } = props;
  const [isFull, setFull] = useState(false);
  const error = props.error ?? (isFull ? t(tooManyCharacters, { count: maxLength }) : undefined);
  const written = (typed: string) => {
    const { accept, write = String, keepsMarks } = props;
    const text = keepsMarks ? typed : cleanedText(typed);
    return write(accept ? [...text].filter((character) => accept.test(character)).join('') : text);
  };
  function change(input: HTMLInputElement | HTMLTextAreaElement) {
    const text = writeInPlace(input, written);
    // A value that was too long from the start may still be shortened.
    const isTooLong = text.length > Math.max(maxLength, value.length);
    setFull(isTooLong);
    if (isTooLong) takeBack(input, value);
    else onChange(text);
  }
  const id = useId();
  const isInvalid = error !== undefined || props.errorId !== undefined;
  const used = countsCharacters ? `${value.length}/${maxLength}` : undefined;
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
      <div className={box.filter(Boolean).join(' ')} style={icon ? { '--label-start': rem(36) } : undefined}>
        {icon && <Icon path={icon} />}
        {props.start && <span className={styles.start}>{props.start}</span>}
        <Control
          id={id}
          ref={props.ref}
          className={[
            styles.control,
            props.figures && styles.figures,
            props.masked && styles.masked,
            props.prominent && styles.prominent,
          ]
            .filter(Boolean)
            .join(' ')}
          value={value}
          // Refused before it is inserted, as it would otherwise replace the selected text first.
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
            // With Ctrl it saves the form.
            const isEnter = event.key === 'Enter' && !event.ctrlKey && !event.metaKey;
            if (!isEnter || event.nativeEvent.isComposing || !props.onEnter) return;
            event.preventDefault();
            props.onEnter();
          }}
          // The style sheet uses the empty placeholder to see whether there is text.
          placeholder={placeholder ?? ' '}
          disabled={props.disabled}
          readOnly={props.readOnly}
          autoFocus={props.autoFocus}
          inputMode={props.inputMode}
          autoComplete={props.autoComplete ?? 'off'}
          autoCapitalize={props.autoCapitalize}
          spellCheck={props.spellCheck}
          // The text follows its own direction, so that the full stop of a French sentence is at its end in the Arabic app
          // too.
          dir={props.dir ?? (value === '' ? undefined : 'auto')}
          aria-label={hideLabel ? label : undefined}
          aria-invalid={isInvalid}
          aria-required={props.required}
          aria-describedby={props.errorId ?? ((error ?? helper ?? used) ? `${id}-message` : undefined)}
          data-figures={props.figures}
          data-codes={props.keepsCodes}
          data-testid={props.testId}
          {...(lines > 1
            ? { style: { minHeight: `calc(${lines}lh + ${rem(24)})` } }
            : { type: props.type ?? 'text' })}
        />
        {!hideLabel && (
          <label htmlFor={id} className={styles.label}>
            <FieldLabel text={label} required={props.required} />
          </label>
        )}
        {end}
      </div>
      <FieldMessage id={`${id}-message`} error={error} helper={helper} used={used} />
    </div>
  );
}
