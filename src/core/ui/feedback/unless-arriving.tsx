import { mdiCloudDownloadOutline, mdiCloudOffOutline } from '@mdi/js';
import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useWatch } from '#core/providers/react.tsx';
import { isArrivingProvider, lacksRowsProvider } from '#core/sync/arriving.ts';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { StateView } from './state-view.tsx';

export const dataArriving = text('Vos données arrivent…', 'Your data is on its way…', 'بياناتك في الطريق…');
const soonHere = text(
  "Ce que vous cherchez s'affichera ici dans un instant.",
  'What you are looking for will show here in a moment.',
  'سيظهر ما تبحث عنه هنا بعد لحظات.',
);
export const notHereYet = text(
  'Vos données ne sont pas encore toutes sur cet appareil',
  'Not all of your data is on this device yet',
  'لم تصل كل بياناتك إلى هذا الجهاز بعد',
);
const needsConnection = text(
  'Elles arriveront dès que le serveur sera joignable.',
  'It will arrive as soon as the server can be reached.',
  'ستصل بمجرد إمكانية الاتصال بالخادم.',
);

/**
 * Put it around messages that say something does not exist. After a change of member, the data that they may see take some
 * seconds to arrive. Until then it says so instead.
 *
 *     <UnlessArriving>
 *       <StateView icon={mdiWrenchOutline} title={t(texts.notFound)} />
 *     </UnlessArriving>
 */
export function UnlessArriving({ compact, children }: { compact?: boolean; children: ReactNode }) {
  const isArriving = useWatch(isArrivingProvider);
  if (isArriving === undefined) return null;
  return isArriving ? <Arriving compact={compact ?? false} /> : children;
}

interface OnceCompleteProps {
  lacks?: typeof lacksRowsProvider;
  compact?: boolean;
  children: ReactNode;
}

/**
 * Put it around figures. After a change of member, some of the rows that they count may not be here yet, and a sum that is too
 * small looks like any other. `lacks` says which, such as `lacksExpensesProvider`.
 *
 *     <OnceComplete>
 *       <MetricTile label={t(texts.turnover)} amount={turnover} />
 *     </OnceComplete>
 */
export function OnceComplete({ lacks = lacksRowsProvider, compact, children }: OnceCompleteProps) {
  const lacksRows = useWatch(lacks);
  if (lacksRows === undefined) return null;
  return lacksRows ? <Arriving compact={compact ?? false} /> : children;
}

function Arriving({ compact }: { compact: boolean }) {
  const t = useText();
  const isOffline = useWatch(syncStatusProvider).state === 'offline';
  return (
    <StateView
      icon={isOffline ? mdiCloudOffOutline : mdiCloudDownloadOutline}
      title={t(isOffline ? notHereYet : dataArriving)}
      message={t(isOffline ? needsConnection : soonHere)}
      compact={compact}
      testId="data-arriving"
    />
  );
}
