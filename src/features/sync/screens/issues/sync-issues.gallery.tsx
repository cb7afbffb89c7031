import { override } from '#core/providers/index.ts';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { type RefusedChange, refusedChangesProvider } from '../../data/refused-changes.ts';
import { type UnsavedRecord, unsavedRecordsProvider } from '../../data/unsaved-records.ts';
import { SyncIssuesScreen } from './sync-issues-screen.tsx';

function change(operation: Partial<OutboxOperation>, about: Partial<RefusedChange> = {}): RefusedChange {
  const given = {
    opId: operation.entity,
    entityId: '1',
    clientTs: Date.UTC(2026, 2, 31, 9, 5),
    ...operation,
  };
  const unknown = { label: undefined, caseId: undefined, isDeleted: false, waiting: [] };
  return { operation: given as OutboxOperation, ...unknown, ...about };
}

const blocked = change({ entity: 'customer_phones', op: 'create', state: 'blocked' });
const refused = [
  change(
    { entity: 'customers', op: 'create', state: 'rejected' },
    { label: 'Yasmine Bensalem', waiting: [blocked] },
  ),
  change(
    {
      entity: 'cases',
      op: 'transition',
      state: 'conflict',
      errorCode: 'stale_status',
      changes: '{"status":"completed"}',
      serverRecord: '{"status":"waiting_parts"}',
    },
    { label: 'MNT-000412' },
  ),
  change(
    { entity: 'payments', op: 'delete', state: 'rejected', errorDetail: 'La caisse est clôturée.' },
    { caseId: '1' },
  ),
  blocked,
];
const unsaved: Partial<UnsavedRecord> = {
  entity: 'parts',
  entityId: '1',
  kind: 'row',
  lastSeenAt: Date.UTC(2026, 2, 31, 9, 5),
  reason: 'FormatException: sell_price: expected an integer',
};

export function SyncIssuesGallery() {
  return [true, false].map((some) => (
    <Sample key={String(some)} name={some ? 'some' : 'none'} wide>
      <Screen height={some ? 900 : 400}>
        <SampleApp
          overrides={[
            override(refusedChangesProvider, async () => (some ? refused : [])),
            override(unsavedRecordsProvider, async () => (some ? [unsaved] : [])),
          ]}
        >
          <SyncIssuesScreen />
        </SampleApp>
      </Screen>
    </Sample>
  ));
}
