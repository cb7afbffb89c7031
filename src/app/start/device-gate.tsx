import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import styles from './device-gate.module.css';
import { type DeviceLoss, deviceLossProvider } from './device-loss.ts';
import { hostGone } from './start-problem.ts';
import { StartProblemView } from './start-problem-view.tsx';

/**
 * Shows the app while this page is connected to the device. If the host stops, the app stays visible, so that unsaved
 * text can still be read. If another window takes over, everything is hidden.
 */
export function DeviceGate({ children }: { children: ReactNode }) {
  const loss = useWatch(deviceLossProvider);
  if (loss && loss.error.reason !== 'gone') return <StartProblemView error={loss.error} />;
  return (
    <>
      {loss && <HostGoneBanner loss={loss} />}
      {children}
    </>
  );
}

function HostGoneBanner({ loss }: { loss: DeviceLoss }) {
  const t = useText();
  const container = useContainer();
  const reconnect = useAction(loss.reconnect, () => container.set(deviceLossProvider, undefined));
  return createPortal(
    <div className={styles.notice}>
      <Banner
        tone="danger"
        message={`${t(hostGone.title)}\n${t(hostGone.message)}`}
        action={{ label: t(hostGone.remedy), loading: reconnect.busy, onPress: reconnect.run }}
        testId="host-gone"
      />
    </div>,
    document.body,
  );
}
