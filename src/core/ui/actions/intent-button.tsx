import type { CSSProperties } from 'react';
import { Icon } from '../icon.tsx';
import styles from './intent-button.module.css';
import { Spinner } from './spinner.tsx';

/** What an action means; it decides the colour, so that printing looks the same on every screen. */
export type Intent = 'primary' | 'positive' | 'communicate' | 'print' | 'warning' | 'danger' | 'neutral';

const heights = { s: 24, m: 32, l: 40, xl: 48 };

interface IntentButtonProps {
  /** The caption, or what an icon alone is called. */
  label: string;
  /** Without it the button is disabled. */
  onPress?: (() => unknown) | undefined;
  intent?: Intent;
  variant?: 'filled' | 'outline' | 'subtle' | 'transparent';
  size?: keyof typeof heights;
  icon?: string;
  iconOnly?: boolean;
  /** Shown on desktop widths, for example "Ctrl+S". */
  shortcut?: string;
  /** Busy: shows a spinner and takes no further press. */
  loading?: boolean;
  type?: 'button' | 'submit';
  testId?: string;
}

/**
 * The one button of the app.
 *
 *     <IntentButton label={t(texts.print)} intent="print" icon={mdiPrinter} onPress={print} />
 */
export function IntentButton({
  label,
  onPress,
  intent = 'primary',
  variant = 'filled',
  size = 'l',
  icon,
  iconOnly = false,
  shortcut,
  loading = false,
  type = 'button',
  testId,
}: IntentButtonProps) {
  const iconSize = size === 's' ? 16 : 20;
  const className = [
    styles.button,
    styles[variant],
    size === 's' && styles.small,
    iconOnly && styles.iconOnly,
  ];
  return (
    <button
      type={type}
      className={className.filter(Boolean).join(' ')}
      style={intentColors(intent, heights[size])}
      disabled={loading || (!onPress && type !== 'submit')}
      onClick={onPress}
      aria-label={iconOnly ? label : undefined}
      aria-busy={loading || undefined}
      aria-keyshortcuts={shortcut?.replace('Ctrl', 'Control')}
      title={iconOnly ? label : undefined}
      data-testid={testId}
    >
      {loading ? <Spinner size={iconSize} /> : icon && <Icon path={icon} size={iconSize} />}
      {!iconOnly && <span className={styles.label}>{label}</span>}
      {!iconOnly && shortcut && <span className={styles.shortcut}>{shortcut}</span>}
    </button>
  );
}

function intentColors(intent: Intent, height: number): CSSProperties {
  const parts = ['solid', 'on-solid', 'subtle', 'on-subtle', 'outline'];
  const colors = parts.map((part) => [`--${part}`, `var(--${intent}-${part})`]);
  return { '--height': `${height}px`, ...Object.fromEntries(colors) };
}
