import { Button } from '@base-ui/react/button';
import { type CSSProperties, type MouseEvent, useContext, useId, useRef } from 'react';
import { Tooltip } from '../feedback/tooltip.tsx';
import { Icon } from '../icon.tsx';
import { rem } from '../layout/text-size.ts';
import { DOUBLE_TAP_MS } from '../modal/hasty-tap.ts';
import { NamedWith } from '../named-with.ts';
import { type TourStep, tourTarget } from '../tour-target.ts';
import styles from './intent-button.module.css';
import { useSettling } from './settling.tsx';
import { Spinner } from './spinner.tsx';

const intents = ['primary', 'positive', 'communicate', 'print', 'warning', 'danger', 'neutral'] as const;

/** The meaning of an action, which decides its colour. So printing, for instance, has the same colour on every screen. */
export type Intent = (typeof intents)[number];

/** Money, what is finished for good, and what is gone. */
const graveIntents: readonly Intent[] = ['positive', 'warning', 'danger'];

const heights = { s: 24, m: 32, l: 40, xl: 48 };

/** Describes an action, for components that create its button themselves. */
export interface Action {
  /** The caption, or the name of a button with only an icon. */
  label: string;
  /** Without it the button is disabled. */
  onPress?: () => unknown;
  icon?: string;
  /** Shows a spinner, and ignores further presses. */
  loading?: boolean;
  testId?: string;
  /** Marks the button for this step of the guided tour. */
  tourStep?: TourStep;
}

interface IntentButtonProps extends Action {
  intent?: Intent;
  variant?: 'filled' | 'outline' | 'subtle' | 'transparent';
  size?: keyof typeof heights;
  iconOnly?: boolean;
  /** Shown on desktop widths to people with a mouse, for example "Ctrl+S". */
  shortcut?: string;
  /** Says more than the label. */
  tooltip?: string;
  type?: 'button' | 'submit';
  /**
   * For buttons that soon mean something else, or are replaced by another one: the second press of a double click is ignored.
   */
  leadsOn?: boolean;
  /**
   * What it does can't simply be taken back, so nobody can have meant it before they have read it. By default, the intent says so.
   */
  isGrave?: boolean | undefined;
  /** The Tab key passes it, as there is a quicker way with the keyboard, such as typing the number. */
  skipsTab?: boolean;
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
  isGrave = !iconOnly && graveIntents.includes(intent),
  skipsTab = false,
}: IntentButtonProps) {
  const id = useId();
  const namedWith = useContext(NamedWith);
  // What only shows an icon, such as the eye of a password, is quickly pressed back.
  const meaning = iconOnly ? '' : label;
  const settling = useSettling<HTMLButtonElement>(
    // A total that grows is the same payment.
    meaning.replace(/\d/g, ''),
    // The likely next step comes where the last one was, perhaps after the server has thought about that.
    { alsoAtFirst: variant === 'filled' && isGrave },
  );
  const pressedAt = useRef(Number.NEGATIVE_INFINITY);
  function press({ detail: clicks, timeStamp: at }: MouseEvent) {
    // The first click of two may have been for another button, which was here before.
    if (leadsOn && clicks > 1 && at - pressedAt.current < DOUBLE_TAP_MS) return;
    pressedAt.current = at;
    onPress?.();
  }

  const iconSize = size === 's' ? 16 : 20;
  const className = [
    styles.button,
    styles[variant],
    size === 's' && styles.small,
    iconOnly && styles.iconOnly,
  ];
  const button = (
    <Button
      ref={settling}
      type={type}
      className={className.filter(Boolean).join(' ')}
      style={looks.get(lookOf(intent, heights[size]))}
      disabled={loading || (!onPress && type !== 'submit')}
      // Keeps the focus during work, and lets an icon's disabled button say what it is.
      focusableWhenDisabled={loading || iconOnly}
      onClick={press}
      id={id}
      tabIndex={skipsTab ? -1 : undefined}
      aria-label={iconOnly ? label : undefined}
      aria-labelledby={namedWith && `${id} ${namedWith}`}
      aria-description={tooltip}
      aria-busy={loading || undefined}
      aria-keyshortcuts={shortcut?.replace('Ctrl', 'Control')}
      // A filled button is the likely next step, so the snack bar must not cover it.
      data-keep-clear={variant === 'filled' || undefined}
      data-does={meaning}
      data-grave={isGrave || undefined}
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

const lookOf = (intent: Intent, height: number) => `${intent} ${height}`;

/** Made once, as a page has dozens of buttons and draws them often. */
const looks = new Map(
  intents.flatMap((intent) =>
    Object.values(heights).map((height) => [lookOf(intent, height), intentColors(intent, height)] as const),
  ),
);

function intentColors(intent: Intent, height: number): CSSProperties {
  const parts = ['solid', 'on-solid', 'subtle', 'on-subtle', 'outline'];
  const colors = parts.map((part) => [`--${part}`, `var(--${intent}-${part})`]);
  return { '--height': rem(height), ...Object.fromEntries(colors) };
}
