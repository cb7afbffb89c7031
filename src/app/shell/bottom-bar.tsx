/*
 * Splits the destinations into entries of the bar and a list behind a last entry, which opens
 * `MoreSheet`. A press on an entry and a choice in the sheet both end in `onGo`, so the parent
 * alone decides how to navigate. `Entry` draws the button for both kinds and marks the current
 * one.
 */
import { mdiDotsHorizontal } from '@mdi/js';
import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { more } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { CountBadge } from '#core/ui/feedback/count-badge.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { type TourStep, tourTarget } from '#core/ui/tour-target.ts';
import type { Destination, DestinationKey } from '../routes/destinations.ts';
import styles from './bottom-bar.module.css';
import { navBadgesProvider } from './nav-badges.ts';
import { navigation } from './texts.ts';

interface BottomBarProps {
  destinations: readonly Destination[];
  /**
   * If undefined, no entry is marked, since no key equals it.
   */
  current: DestinationKey | undefined;
  onGo: (destination: Destination) => void;
}

/** The navigation on phones: the most important destinations, and a sheet with the others. */
export function BottomBar({ destinations, current, onGo }: BottomBarProps) {
  const t = useText();
  const container = useContainer();
  const badges = useWatch(navBadgesProvider);
  // The two filters are exact opposites, so each destination lands in one list and keeps its order
  // there.
  const shown = destinations.filter(({ inBottomBar }) => inBottomBar);
  const others = destinations.filter(({ inBottomBar }) => !inBottomBar);
  // The sheet's code is imported on the first press. The promise of `showModal` gives the
  // destination that the sheet was closed with.
  const showOthers = async () => {
    const { MoreSheet } = await import('./more-sheet.tsx');
    const chosen = await showModal<Destination>(container, <MoreSheet destinations={others} />, {
      size: 's',
    });
    // A sheet that was closed without a choice leaves the page as it is.
    if (chosen) onGo(chosen);
  };
  // The last entry stands for all in `others`: it is selected if the current page is one of them,
  // and takes the first tour step found among them, as their own buttons are not in the bar.
  return (
    <nav className={styles.bar} aria-label={t(navigation)} data-keep-clear>
      {shown.map((destination) => {
        // A destination without a short label or a selected icon falls back to its normal ones.
        const { key, label, shortLabel = label, icon, selectedIcon = icon, tourStep } = destination;
        const selected = key === current;
        // The count is hidden on the selected entry. `navBadgesProvider` only fills `cases` and
        // `parts`, so for other keys the count is undefined.
        return (
          <Entry
            key={key}
            label={t(shortLabel)}
            selected={selected}
            onPress={() => onGo(destination)}
            tourStep={tourStep}
          >
            <span className={key === 'scan' ? styles.raised : styles.icon}>
              <Icon path={selected ? selectedIcon : icon} size={24} />
              {!selected && <CountBadge count={badges[key]} />}
            </span>
          </Entry>
        );
      })}
      <Entry
        label={t(more)}
        selected={others.some(({ key }) => key === current)}
        onPress={showOthers}
        tourStep={others.find(({ tourStep }) => tourStep)?.tourStep}
      >
        <span className={styles.icon}>
          <Icon path={mdiDotsHorizontal} size={24} />
        </span>
      </Entry>
    </nav>
  );
}

interface EntryProps {
  label: string;
  selected: boolean;
  /**
   * The result is ignored, so both `onGo` and the async `showOthers` fit.
   */
  onPress: () => unknown;
  tourStep: TourStep | undefined;
  children: ReactNode;
}

/**
 * `aria-current` is left out entirely unless selected, and the click event is not passed on to
 * `onPress`.
 */
function Entry({ label, selected, onPress, tourStep, children }: EntryProps) {
  return (
    <button
      type="button"
      className={styles.entry}
      aria-current={selected ? 'page' : undefined}
      onClick={() => onPress()}
      {...tourTarget(tourStep)}
    >
      {children}
      <span className={styles.label}>{label}</span>
    </button>
  );
}
