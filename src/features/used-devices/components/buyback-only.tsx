import { mdiToggleSwitchOffOutline } from '@mdi/js';
import type { ReactNode } from 'react';
import { mayAny, type Permission } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { usedDevicesEnabledSetting } from '../data/enabled-setting.ts';
import { isOff, neededRights, restricted, turnOn } from '../texts.ts';

interface BuybackOnlyProps {
  /** The title of the page if access is denied or the feature is switched off. */
  title: string;
  needsOneOf: readonly Permission[];
  /** The prefix of the test ids. */
  name: string;
  children: ReactNode;
}

/** Shows a page only if the shop buys used devices and the member has one of the rights. */
export function BuybackOnly({ title, needsOneOf, name, children }: BuybackOnlyProps) {
  const t = useText();
  const isEnabled = useWatch(usedDevicesEnabledSetting);
  const maySee = mayAny(useWatch(currentPermissionsProvider), needsOneOf);
  if (maySee && isEnabled) return children;
  return (
    <Page title={title}>
      {maySee ? (
        <StateView
          icon={mdiToggleSwitchOffOutline}
          title={t(isOff)}
          message={t(turnOn)}
          testId={`${name}-disabled`}
        />
      ) : (
        <AccessDeniedView title={t(restricted)} message={t(neededRights)} testId={`${name}-forbidden`} />
      )}
    </Page>
  );
}
