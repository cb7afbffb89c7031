import { Button } from '@base-ui/react/button';
import type { CSSProperties } from 'react';
import { Tooltip } from '../feedback/tooltip.tsx';
import { Icon } from '../icon.tsx';
import { type TourStep, tourTarget } from '../tour-target.ts';
import styles from './intent-button.module.css';
import { Spinner } from './spinner.tsx';

/** What an action means; it decides the colour, so that printing looks the same on every screen. */
export type Intent = 'primary' | 'positive' | 'communicate' | 'print' | 'warning' | 'danger' | 'neutral';

const heights = { s: 24, m: 32, l: 40, xl: 48 };

/** What a component needs to know of an action that it offers as a button of its own. */
export interface Action {
  /** The caption, or what an icon alone is called. */
  label: string;
  /** Without it the button is disabled. */
  onPress?: () => unknown;
  icon?: string;
  /** Busy: shows a spinner and takes no further press. */
  loading?: boolean;
  testId?: string;
  /** What the guided tour calls it. */
  tourStep?: TourStep;
}

interface IntentButtonProps extends Action {
  intent?: Intent;
  variant?: 'filled' | 'outline' | 'subtle' | 'transparent';
  size?: keyof typeof heights;
  iconOnly?: boolean;
  /** Shown on desktop widths, for example "Ctrl+S". */
  shortcut?: string;
  /** Explains more than the label does. */
  tooltip?: string;
  type?: 'button' | 'submit';
  /** Soon it means the next thing, or another button stands there: a double click counts once. */
  leadsOn?: boolean;
}

/**
 * The one button of the app. Where only its icon shows, it is an `IconButton`.
 *
 *     <IntentButton label={t(texts.print)} intent="print" icon={mdiPrinter} onPress={print} />
 */
export function IntentButton({
  label,
  onPress,
  icon,
  loading = false,
  testId,
  tourStep,
  intent = 'primary',
  variant = 'filled',
  size = 'l',
  iconOnly = false,
  shortcut,
  tooltip,
  type = 'button',
  leadsOn = false,
}: IntentButtonProps) {
  const iconSize = size === 's' ? 16 : 20;
  const className = [
    styles.button,
    styles[variant],
    size === 's' && styles.small,
    iconOnly && styles.iconOnly,
  ];
  const button = (
    <Button
      type={type}
      className={className.filter(Boolean).join(' ')}
      style={intentColors(intent, heights[size])}
      disabled={loading || (!onPress && type !== 'submit')}
      // Work that ends gives the keyboard its button back; an icon says what it is even when it is disabled.
      focusableWhenDisabled={loading || iconOnly}
      onClick={({ detail: clicks }) => (leadsOn && clicks > 1 ? undefined : onPress?.())}
      aria-label={iconOnly ? label : undefined}
      aria-description={tooltip}
      aria-busy={loading || undefined}
      aria-keyshortcuts={shortcut?.replace('Ctrl', 'Control')}
      // Filled is what somebody is likely to press next.
      data-keep-clear={variant === 'filled' || undefined}
      data-testid={testId}
      {...tourTarget(tourStep)}
    >
      {loading ? (
        <span className={styles.spinner}>
          <Spinner size={iconSize} />
        </span>
      ) : (
        icon && <Icon path={icon} size={iconSize} />
      )}
      {!iconOnly && <span className={styles.label}>{label}</span>}
      {!iconOnly && shortcut && (
        <span className={styles.shortcut} aria-hidden="true">
          {shortcut}
        </span>
      )}
    </Button>
  );
  const hint = [iconOnly && label, tooltip].filter(Boolean).join('\n');
  return hint ? <Tooltip text={hint}>{button}</Tooltip> : button;
}

function intentColors(intent: Intent, height: number): CSSProperties {
  const parts = ['solid', 'on-solid', 'subtle', 'on-subtle', 'outline'];
  const colors = parts.map((part) => [`--${part}`, `var(--${intent}-${part})`]);
  return { '--height': `${height}px`, ...Object.fromEntries(colors) };
}
