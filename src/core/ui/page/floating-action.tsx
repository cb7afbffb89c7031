/*
 * Turns a `PageAction` into a single button, either with its label or with the icon alone, and
 * adds a tooltip if there is text for one. The form is decided once and then sets both the class
 * and the tooltip text. The label stays in the markup in both forms.
 */
import { useSettling } from '../actions/settling.tsx';
import { Tooltip } from '../feedback/tooltip.tsx';
import { Icon } from '../icon.tsx';
import { tourTarget } from '../tour-target.ts';
import styles from './floating-action.module.css';
import type { PageAction } from './page-action.ts';

interface FloatingActionProps {
  action: PageAction;
  /** Shows the label next to the icon. */
  extended: boolean;
}

/** The main action of a page on a phone, floating above its lower end. */
export function FloatingAction({ action, extended }: FloatingActionProps) {
  const { label, icon, onPress, intent = 'primary', tooltip, testId = 'tvx_page.fab' } = action;
  // An action without an icon keeps the full form even if `extended` is false.
  const small = !extended && icon !== undefined;
  const settling = useSettling<HTMLButtonElement>(label);
  const button = (
    <button
      ref={settling}
      type="button"
      className={small ? `${styles.button} ${styles.small}` : styles.button}
      style={{ '--fill': `var(--${intent}-solid)`, '--text': `var(--${intent}-on-solid)` }}
      disabled={!onPress}
      onClick={() => onPress?.()}
      aria-label={label}
      data-testid={testId}
      data-keep-clear
      data-does={label}
      {...tourTarget(action.tourStep)}
    >
      {icon && <Icon path={icon} size={24} />}
      <span className={styles.label}>
        <span>{label}</span>
      </span>
    </button>
  );
  // Small with the tooltip "CSV" gives two lines, label first; extended without a tooltip gives an
  // empty string, so the bare button is returned.
  const hint = [small && label, tooltip].filter(Boolean).join('\n');
  return hint ? <Tooltip text={hint}>{button}</Tooltip> : button;
}
