import { useEffect, useEffectEvent, useRef } from 'react';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { useText } from '#core/l10n/language.ts';
import { useGetsKeys } from '#core/ui/page/use-gets-keys.ts';
import { useScanner } from '#core/ui/scan/use-scanner.ts';
import styles from './pin-keys.module.css';
import { deleteDigit, ok } from './texts.ts';

interface PinKeysProps {
  pin: string;
  onChange: (pin: string) => void;
  onSubmit: () => void;
  disabled: boolean;
}

const digits = ['1', '2', '3', '4', '5', '6', '7', '8', '9'];

/**
 * The keys for a PIN, which also react to the keyboard. They are arranged like those of a telephone in every language.
 */
export function PinKeys({ pin, onChange, onSubmit, disabled }: PinKeysProps) {
  const t = useText();
  const keys = useRef<HTMLDivElement>(null);
  // Whoever forgot their PIN types the code from the SMS in a dialog above the keys.
  const getsKeys = useGetsKeys();

  const press = useEffectEvent((event: KeyboardEvent) => {
    if (disabled || !getsKeys(event) || event.ctrlKey || event.metaKey || event.altKey) return;
    const control = (event.target as Element).closest('button');
    const digit = toLatinDigits(event.key);
    if (/^\d$/.test(digit)) onChange(pin + digit);
    else if (event.key === 'Backspace') onChange(pin.slice(0, -1));
    else if (event.key === 'Enter' && (!control || keys.current?.contains(control))) onSubmit();
    else return;
    event.preventDefault();
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => press(event);
    addEventListener('keydown', listener);
    return () => removeEventListener('keydown', listener);
  }, []);

  // Somebody may still be scanning parts. The scanned digits must not count as wrong PINs, which would block the
  // member's PIN.
  useScanner(() => onChange(''));

  const digitKey = (digit: string) => (
    <button
      key={digit}
      type="button"
      className={`${styles.key} ${styles.digit}`}
      disabled={disabled}
      onClick={() => onChange(pin + digit)}
      data-testid={`auth.lock.key.${digit}`}
    >
      {digit}
    </button>
  );
  return (
    <div ref={keys} className={styles.keys} dir="ltr">
      {digits.map(digitKey)}
      <button
        type="button"
        className={styles.key}
        disabled={disabled || !pin}
        onClick={() => onChange(pin.slice(0, -1))}
        data-testid="auth.lock.delete"
      >
        {t(deleteDigit)}
      </button>
      {digitKey('0')}
      <button
        type="button"
        className={styles.key}
        disabled={disabled}
        onClick={onSubmit}
        data-testid="auth.lock.ok"
      >
        {t(ok)}
      </button>
    </div>
  );
}
