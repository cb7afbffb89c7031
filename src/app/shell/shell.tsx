/*
 * Lays out the navigation, the banners and the page area around the current page. `shellLayout`
 * turns the form factor and the rights of the member into a layout, and the markup follows from
 * its result. Both kinds of navigation get the same props and share one set of actions with the
 * shortcuts and the page tools. What the shell has no room for on phones reaches the pages through
 * `ShellContext`, and their measured width goes down through `WidthContext`.
 */
import { mdiBellOutline, mdiPlus, mdiQrcodeScan } from '@mdi/js';
import { type ReactNode, useMemo, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { scan } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { choosesBranchProvider } from '#core/shop/workable-branches.ts';
import { useFormFactor, WidthContext } from '#core/ui/layout/form-factor.ts';
import { useMeasuredWidth } from '#core/ui/layout/use-measured-width.ts';
import { ShellContext, type Shell as ShellTools } from '#core/ui/page/shell.ts';
import { AppUpdateBanner } from '#core/update/app-update-banner.tsx';
import { NotificationBell } from '#features/notifications/index.ts';
import { OfflineSessionBanner } from '#features/sign-in/components/sign-in-again/offline-session-banner.tsx';
import { SyncBanners } from '#features/sync/components/status/sync-banners.tsx';
import { SyncStatusButton } from '#features/sync/components/status/sync-status-button.tsx';
import { branchDestinations } from '../routes/destinations.ts';
import { AccountMenu } from './account-menu.tsx';
import { BottomBar } from './bottom-bar.tsx';
import { BranchPicker } from './branch-picker.tsx';
import { ClosedBranchBanner } from './closed-branch-banner.tsx';
import { settleBelow } from './settle-below.ts';
import styles from './shell.module.css';
import { type ShellActions, shellActionsProvider } from './shell-actions.ts';
import { shellLayout } from './shell-layout.ts';
import { SideNav } from './side-nav.tsx';
import * as texts from './texts.ts';
import { TopRow } from './top-row.tsx';
import { useShellShortcuts } from './use-shell-shortcuts.tsx';
import { mayCreateCasesProvider, visibleDestinationsProvider } from './visible-destinations.ts';
import { windowsShellProvider } from './windows-shell.ts';

interface ShellProps {
  /** The index of the branch whose pages are shown. */
  branch: number;
  children: ReactNode;
}

/**
 * The navigation around the pages: a bottom bar on phones, or a side bar on wider screens. The pages have the same
 * position in the React tree at any width, so that input survives when the window is resized.
 */
export function Shell({ branch, children }: ShellProps) {
  const formFactor = useFormFactor();
  const windows = useWatch(windowsShellProvider);
  const destinations = useWatch(visibleDestinationsProvider);
  const mayCreate = useWatch(mayCreateCasesProvider);
  // The index counts in the full `branchDestinations`, as in `goTo`, and not in the visible
  // destinations, which may be fewer. An index outside the list gives undefined, and then nothing
  // is marked as current.
  const current = branchDestinations[branch]?.key;
  const actions = useContainer().read(shellActionsProvider);
  // Kept in this component only, so the side bar is wide again after a reload.
  const [isCollapsed, setCollapsed] = useState(false);
  useShellShortcuts(actions);
  // The width is that of the page area, without the side bar, so it also changes when the bar is
  // collapsed.
  const [measure, width, isMeasured] = useMeasuredWidth();

  // On a tablet without `windows`, for example, this gives `rail`, no collapsing and, with the
  // right to create, `foot`. The side bar then gets `onNewRepair` but no `onToggle`.
  const { sideNav, canCollapse, newRepair } = shellLayout({
    formFactor,
    windows,
    isCollapsed,
    mayCreate,
    current,
  });
  // Taken from the layout and not from `formFactor`, so that either the side bar or the bottom bar
  // is drawn, never both or neither.
  const phone = sideNav === undefined;
  // `goTo` does not use `this`, so it can be handed over without its object.
  const navigation = { destinations, current, onGo: actions.goTo };
  const tools = useTools(actions, phone, newRepair === 'floating');
  // The parts that come and go are written as conditions in fixed places, which keeps the pages at
  // the same position for React. The page area must directly follow the banners, because
  // `settleBelow` settles the next sibling of the element it is attached to.
  return (
    <div className={styles.shell} data-testid={windows && !phone ? 'windows.shell' : undefined}>
      {sideNav && (
        <SideNav
          {...navigation}
          mode={sideNav}
          windows={windows}
          onToggle={canCollapse ? () => setCollapsed(!isCollapsed) : undefined}
          onNewRepair={newRepair === 'foot' ? actions.openNewRepair : undefined}
        />
      )}
      <div className={styles.main}>
        {!phone && <TopRow actions={actions} hasSearch={!windows} />}
        <div ref={settleBelow} className={phone ? styles.banners : `${styles.banners} ${styles.inset}`}>
          <AppUpdateBanner />
          <OfflineSessionBanner />
          <ClosedBranchBanner />
          <SyncBanners />
        </div>
        <div ref={measure} className={styles.pages}>
          {/* Pages are only rendered once their width is known. */}
          {isMeasured && (
            <WidthContext value={width}>
              <ShellContext value={tools}>{children}</ShellContext>
            </WidthContext>
          )}
        </div>
        {phone && <BottomBar {...navigation} />}
      </div>
    </div>
  );
}

/** Buttons that the pages show in their own title bars, where the shell has no bar. */
function useTools(actions: ShellActions, phone: boolean, floats: boolean): ShellTools {
  const t = useText();
  const choosesBranch = useWatch(choosesBranchProvider);
  // The result is a context value, so it is kept until an input changes. A new object in each
  // render would make all readers of the context render again.
  return useMemo(() => {
    // Only set for `floating`. With `foot`, the side bar has the button instead.
    const floating = floats
      ? {
          label: t(texts.newRepair),
          icon: mdiPlus,
          onPress: actions.openNewRepair,
          tourStep: 'newCase' as const,
        }
      : undefined;
    // On wider screens the pages get no tools or actions from here, as `TopRow` is drawn there.
    if (!phone) return { floating };
    // Carries its own `button` besides the icon and the label, unlike the scanner below. Both ways
    // of pressing it open the same page.
    const bell = {
      label: t(texts.notifications),
      icon: mdiBellOutline,
      button: <NotificationBell onOpen={actions.openNotifications} />,
      onPress: actions.openNotifications,
      testId: 'shell.notifications',
    };
    const scanner = {
      label: t(scan),
      icon: mdiQrcodeScan,
      onPress: actions.openScan,
      testId: 'shell.scan',
    };
    // The branch picker is left out of the list when there is nothing to choose, so that no entry
    // stands for an empty element. The keys are needed because the elements are in an array.
    return {
      floating,
      tools: [
        ...(choosesBranch ? [<BranchPicker key="branch" />] : []),
        <SyncStatusButton key="sync" />,
        <AccountMenu key="account" onProfile={actions.openProfile} />,
      ],
      actions: [bell, scanner],
    };
  }, [actions, phone, floats, choosesBranch, t]);
}
