/*
 * Draws the side navigation: an optional width toggle, the list of destinations and an optional
 * button for a new repair. The component gets the destinations, the current key and all callbacks
 * from its caller, and reads just the badge counts itself. For each listed destination it hands
 * selection, count and mode down to an item, and a press comes back up through `onGo`. The mode
 * decides at each level how much is spelled out: text, tooltip, accessible name and the place of
 * the badge.
 */
import { mdiChevronLeft, mdiChevronRight, mdiPlus } from '@mdi/js';
import { useEffect, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { CountBadge } from '#core/ui/feedback/count-badge.tsx';
import { Tooltip } from '#core/ui/feedback/tooltip.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { tourTarget } from '#core/ui/tour-target.ts';
import type { Destination, DestinationKey } from '../routes/destinations.ts';
import { navBadgesProvider } from './nav-badges.ts';
import type { SideNavMode } from './shell-layout.ts';
import styles from './side-nav.module.css';
import { collapse, expand, navigation, newRepair } from './texts.ts';

interface SideNavProps {
  destinations: readonly Destination[];
  /**
   * Undefined leaves every item unselected, so nothing is marked as the current page or scrolled
   * to.
   */
  current: DestinationKey | undefined;
  /**
   * Also called for the destination that is already current; what that press means is up to the
   * caller.
   */
  onGo: (destination: Destination) => void;
  mode: SideNavMode;
  /**
   * Sets smaller icons (20 instead of 24) and gives the buttons their `windows.nav` test ids.
   */
  windows: boolean;
  /** Undefined if the width of the navigation cannot be chosen. */
  onToggle: (() => void) | undefined;
  /**
   * Undefined leaves out the foot with its button.
   */
  onNewRepair: (() => void) | undefined;
}

/** The navigation on tablets and desktops. */
export function SideNav(props: SideNavProps) {
  const { destinations, current, onGo, mode, windows, onToggle, onNewRepair } = props;
  const t = useText();
  const badges = useWatch(navBadgesProvider);
  // A destination is listed unless it opts out with an explicit false, so one that does not set
  // `inSideNav` still appears.
  const listed = destinations.filter(({ inSideNav }) => inSideNav !== false);
  // The toggle and the new repair button know two forms only: `rail` and `collapsed` both get the
  // compact one.
  const isWide = mode === 'expanded';
  return (
    <nav className={`${styles.nav} ${styles[mode]}`} aria-label={t(navigation)}>
      {onToggle && (
        <div className={styles.head}>
          <IconButton
            label={t(isWide ? collapse : expand)}
            icon={isWide ? mdiChevronLeft : mdiChevronRight}
            onPress={onToggle}
          />
        </div>
      )}
      <ul className={styles.list}>
        {listed.map((destination) => (
          <li key={destination.key} className={destination.admin ? styles.admin : undefined}>
            <Item
              destination={destination}
              selected={destination.key === current}
              count={badges[destination.key]}
              mode={mode}
              windows={windows}
              onPress={() => onGo(destination)}
            />
          </li>
        ))}
      </ul>
      {onNewRepair && (
        <div className={styles.foot}>
          <IntentButton
            label={t(newRepair)}
            icon={mdiPlus}
            iconOnly={!isWide}
            onPress={onNewRepair}
            tourStep="newCase"
            testId={windows ? 'windows.nav.new_case' : undefined}
          />
        </div>
      )}
    </nav>
  );
}

interface ItemProps {
  destination: Destination;
  selected: boolean;
  count: number | undefined;
  mode: SideNavMode;
  windows: boolean;
  onPress: () => void;
}

function Item({ destination, selected, count, mode, windows, onPress }: ItemProps) {
  const t = useText();
  // The long label and the selected icon are optional; a destination without them shows its
  // ordinary label and icon instead.
  const { key, label, longLabel = label, icon, selectedIcon = icon, tourStep } = destination;
  const button = useRef<HTMLButtonElement>(null);
  // In a low window the list scrolls, and would not show where one is.
  useEffect(() => {
    // `nearest` scrolls as little as possible, so an item that is already in full view does not
    // move.
    if (selected) button.current?.scrollIntoView({ block: 'nearest' });
  }, [selected]);
  // In `collapsed` mode the button has no text, so `aria-label` names it; in the other modes the
  // visible label does. The badge is drawn once per mode: at the icon's corner in `rail`, as a dot
  // in `collapsed`, and in line after the label in `expanded`.
  const item = (
    <button
      ref={button}
      type="button"
      className={styles.item}
      aria-current={selected ? 'page' : undefined}
      aria-label={mode === 'collapsed' ? t(label) : undefined}
      onClick={onPress}
      data-testid={windows ? `windows.nav.${key}` : undefined}
      {...tourTarget(tourStep)}
    >
      <span className={styles.icon}>
        <Icon path={selected ? selectedIcon : icon} size={windows ? 20 : 24} />
        {mode !== 'expanded' && <CountBadge count={count} place={mode === 'rail' ? 'corner' : 'dot'} />}
      </span>
      {mode !== 'collapsed' && (
        <span className={styles.label}>{t(mode === 'expanded' ? longLabel : label)}</span>
      )}
      {mode === 'expanded' && <CountBadge count={count} place="line" />}
    </button>
  );
  // The expanded item already spells out its label. The `rail` and `collapsed` items get the
  // tooltip, which uses the short label.
  return mode === 'expanded' ? item : <Tooltip text={t(label)}>{item}</Tooltip>;
}
