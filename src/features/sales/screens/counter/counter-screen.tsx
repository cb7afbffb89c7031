/*
 * Decides whether the member gets the counter at all, then lays it out. `CounterScreen` checks the
 * right to sell and the shop's setting; `OpenCounter` creates the one `counter` that the panes
 * share. By the width of the window, `Panes` shows gallery and cart side by side or hands the same
 * `counter` to tabs. The connection has no say in this: being offline only adds a note.
 */
import { mdiHistory, mdiToggleSwitchOffOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { useWidth } from '#core/ui/layout/form-factor.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { salesEnabledSetting } from '../../data/sales-settings.ts';
import { salesHistoryPath } from '../../paths.ts';
import { CartPanel } from './cart/cart-panel.tsx';
import styles from './counter-screen.module.css';
import { CounterTabs } from './counter-tabs.tsx';
import { GalleryPane } from './gallery/gallery-pane.tsx';
import { RegisterState } from './register-state.tsx';
import { ShortcutBar } from './shortcut-bar.tsx';
import * as texts from './texts.ts';
import { TierChoice } from './tier-choice.tsx';
import { type Counter, useCounter } from './use-counter.ts';

/** The counter: scan or tap articles, take the money, give change. It works without a connection. */
export function CounterScreen() {
  const t = useText();
  // Both values are watched, so the counter opens or closes by itself when the right or the
  // setting changes.
  const maySell = useWatch(currentPermissionsProvider).has('sales.create');
  const isOn = useWatch(salesEnabledSetting);
  // The open counter is a component of its own so that `useCounter` runs only for a member who may
  // sell in a shop where sales are on.
  if (maySell && isOn) return <OpenCounter />;
  // A missing right is told before a setting that is off: a member who may not sell sees the
  // refusal in both cases and is not sent to the settings.
  return (
    <Page title={t(texts.counterSale)}>
      {maySell ? (
        <StateView
          icon={mdiToggleSwitchOffOutline}
          title={t(texts.turnedOff)}
          message={t(texts.turnOnInSettings)}
          testId="pos-disabled"
        />
      ) : (
        <AccessDeniedView
          title={t(texts.notAllowed)}
          message={t(texts.notAllowedMessage)}
          testId="pos-forbidden"
        />
      )}
    </Page>
  );
}

function OpenCounter() {
  const t = useText();
  const navigator = useNavigator();
  // Called once, above the panes. The search, the selected line and the payment must be the same
  // for gallery and cart, and they must outlast a switch between panes and tabs.
  const counter = useCounter();
  const history = {
    label: t(texts.salesHistory),
    icon: mdiHistory,
    pinned: true,
    // Pushed, so that going back leads to the counter again.
    onPress: () => navigator.push(salesHistoryPath),
    testId: 'pos-history',
  };
  return (
    <Page
      title={t(texts.counterSale)}
      actions={[history]}
      extra={
        <div className={styles.head}>
          <TierChoice />
          <RegisterState />
        </div>
      }
      fill
    >
      <OfflineNote />
      <Panes counter={counter} />
    </Page>
  );
}

/**
 * The limit itself still counts as wide: 899 gives tabs, 900 gives both panes.
 */
const narrowestForBoth = 900;

function Panes({ counter }: { counter: Counter }) {
  // Tabs and panes are different trees, so crossing the limit mounts the gallery and the cart
  // anew. State that must survive this belongs in `counter` or in the cart, not in the components
  // below. The shortcut bar is part of the wide layout here.
  if (useWidth() < narrowestForBoth) return <CounterTabs counter={counter} />;
  return (
    <>
      <div className={styles.panes}>
        <GalleryPane search={counter.search} />
        <div className={styles.cart}>
          <CartPanel counter={counter} />
        </div>
      </div>
      <ShortcutBar />
    </>
  );
}

/**
 * A component of its own, so a change of the connection draws only the note again and not the
 * panes.
 */
function OfflineNote() {
  const t = useText();
  if (useWatch(isOnlineProvider)) return null;
  return (
    <div className={styles.offline}>
      <Note testId="pos-offline">{t(texts.offline)}</Note>
    </div>
  );
}
