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
 * Shows the app while this page has the device. When the host is gone the app stays on screen, so that what was being
 * written can still be read; when another page took over, nothing of the shop stays here.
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
