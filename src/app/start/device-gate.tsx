/*
 * Keeps the app on the screen while the host is away and lays a banner over it that offers to
 * reconnect. startApp sets hostGoneProvider when the connection is lost with the reason 'gone';
 * the gate watches it, and the banner clears it again.
 */
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import styles from './device-gate.module.css';
import { type HostGone, hostGoneProvider } from './host-gone.ts';
import { hostGone } from './start-problem.ts';

/** Shows the app, also while the host has stopped, so that unsaved text can still be read. */
export function DeviceGate({ children }: { children: ReactNode }) {
  // The banner comes and goes in a slot of its own before the children. React therefore keeps the
  // app mounted, with what was typed in it.
  const gone = useWatch(hostGoneProvider);
  return (
    <>
      {gone && <HostGoneBanner {...gone} />}
      {children}
    </>
  );
}

function HostGoneBanner({ reconnect }: HostGone) {
  const t = useText();
  const container = useContainer();
  // Setting the provider to undefined takes this banner down, and the app below goes on without a
  // reload.
  const again = useAction(reconnect, () => container.set(hostGoneProvider, undefined));
  // Drawn into the body, so that the layout of the app cannot clip or move it.
  return createPortal(
    <div className={styles.notice}>
      <Banner
        tone="danger"
        message={`${t(hostGone.title)}\n${t(hostGone.message)}`}
        action={{ label: t(hostGone.remedy), loading: again.busy, onPress: again.run }}
        testId="host-gone"
      />
    </div>,
    document.body,
  );
}
