/*
 * Lets somebody choose how a device is unlocked and enter the code for it. The caller owns the
 * type and the value: a chip reports its type with an empty value, even if it was selected
 * already, and the pad or the text field reports the present type with what was entered. Without a
 * type, the entry and the note on where the code goes are left out.
 */
import { mdiEye, mdiEyeOff } from '@mdi/js';
import { useState } from 'react';
import { type SecretType, secretTypes } from '#core/codes/devices.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { Chip } from '#core/ui/chips/chip.tsx';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { SecretInForm } from '#core/ui/form/form-fields.ts';
import { Note } from '#core/ui/layout/note.tsx';
import * as texts from './texts.ts';
import { UnlockPatternPad } from './unlock-pattern-pad.tsx';
import styles from './unlock-secret-field.module.css';

interface UnlockSecretFieldProps {
  /** Begins the test id of each control. */
  keyPrefix: string;
  /** Null for a device that is not locked. */
  type: SecretType | null;
  /** `form.secret('value')`, whose changes go through `onChange`, too. */
  code: Omit<SecretInForm, 'onChange'>;
  /** Another type comes with an empty value. */
  onChange: (type: SecretType | null, value: string) => void;
  /** Whether the server has a code already. It can be replaced, which happens at once, but not taken out. */
  isStored?: boolean;
}

/** How a customer's device is unlocked: its PIN, its password or its pattern. */
export function UnlockSecretField({ keyPrefix, type, code, onChange, isStored }: UnlockSecretFieldProps) {
  const t = useText();
  const { value } = code;
  // Just the presence of an error counts here; its own words are not displayed. A pattern gets the
  // message on 4 to 9 dots in a paragraph below the pad, a PIN or a password the required message
  // in its text field.
  const isInvalid = code.error !== undefined;
  return (
    <section className={styles.field} aria-label={t(texts.title)}>
      <h3 className={styles.title}>{t(texts.title)}</h3>
      <Note>{t(texts.whoSeesIt)}</Note>
      <FieldGroup label={t(texts.title)} hideLabel>
        {[...(isStored ? [] : [null]), ...secretTypes.all].map((kind) => (
          <Chip
            key={kind}
            label={t(kind ? secretTypes.labels[kind] : texts.noSecret)}
            selected={kind === type}
            onToggle={() => onChange(kind, '')}
            testId={`${keyPrefix}-type-${kind ?? 'none'}`}
          />
        ))}
      </FieldGroup>
      {type && (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be laid out like this
        <div role="group" className={styles.entry} aria-label={t(texts.title)} aria-invalid={isInvalid}>
          {type === 'pattern' ? (
            <UnlockPatternPad
              keyPrefix={keyPrefix}
              pattern={value}
              onChange={(pattern) => onChange(type, pattern)}
            />
          ) : (
            <CodeField
              keyPrefix={keyPrefix}
              type={type}
              value={value}
              onChange={(typed) => onChange(type, typed)}
              error={isInvalid ? t(fieldRequired) : undefined}
            />
          )}
        </div>
      )}
      {type === 'pattern' && isInvalid && (
        <p className={styles.error} role="alert" data-testid={`${keyPrefix}-error`}>
          {t(texts.invalidPattern)}
        </p>
      )}
      {type && !isStored && <Note>{t(texts.whereItGoes)}</Note>}
    </section>
  );
}

interface CodeFieldProps {
  keyPrefix: string;
  /**
   * The pattern is handled before this component is reached. A further kind in `SecretType` would
   * not fit this type and so needs an entry of its own.
   */
  type: 'pin' | 'password';
  value: string;
  onChange: (value: string) => void;
  error: string | undefined;
}

function CodeField({ keyPrefix, type, value, onChange, error }: CodeFieldProps) {
  const t = useText();
  // Switching between PIN and password keeps this state, because React finds the same component in
  // the same place. Going through a pattern or no lock masks the code again.
  const [isShown, setShown] = useState(false);
  // The numeric keyboard is a hint and does not keep letters out. Capitals and spell check are off
  // since a changed letter makes a password wrong, and the fixed direction keeps the characters in
  // order in the Arabic interface.
  return (
    <TextField
      label={t(texts.title)}
      value={value}
      onChange={onChange}
      error={error}
      masked={!isShown}
      maxLength={textLimits.device.secret}
      inputMode={type === 'pin' ? 'numeric' : 'text'}
      autoCapitalize="none"
      spellCheck={false}
      dir="ltr"
      end={
        <IconButton
          label={t(isShown ? texts.hideCode : texts.showCode)}
          icon={isShown ? mdiEyeOff : mdiEye}
          onPress={() => setShown(!isShown)}
          testId={`${keyPrefix}-reveal`}
        />
      }
      testId={`${keyPrefix}-value`}
    />
  );
}
