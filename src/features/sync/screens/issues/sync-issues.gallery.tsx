/*
 * Shows SyncIssuesScreen twice in the gallery, once filled with problems and once empty. The
 * sample data is built when the module loads and reaches the screen through overrides of three
 * providers: refused actions, refused files and unsaved records. The helper refusedAction
 * completes each short description into a whole action, so an entry states only what sets it
 * apart.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import { quoteStatuses } from '#core/codes/sales.ts';
import { override } from '#core/providers/index.ts';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import type { Difference } from '../../data/differences.ts';
import { type RefusedAction, refusedActionsProvider } from '../../data/refused-actions.ts';
import { type RefusedFile, refusedFilesProvider } from '../../data/refused-files.ts';
import { type UnsavedRecord, unsavedRecordsProvider } from '../../data/unsaved-records.ts';
import { SyncIssuesScreen } from './sync-issues-screen.tsx';

/**
 * Leaves out `operations`, because refusedAction builds that list itself from the one operation it
 * is given.
 */
type About = Partial<Omit<RefusedAction, 'operations'>>;

/**
 * Builds an action with exactly one operation, which is both `main` and the only entry of
 * `operations`.
 */
function refusedAction(operation: Partial<OutboxOperation>, about: About = {}): RefusedAction {
  // The defaults come first, so a sample can replace them. The id is derived from the table and
  // the kind of change, for example "sales create", so two samples with the same pair would share
  // an id unless they set their own. Months count from zero in Date.UTC: 2 is March. The cast is
  // needed because a sample gives only some of the fields.
  const main = {
    opId: `${operation.entity} ${operation.op}`,
    entityId: '1',
    clientTs: Date.UTC(2026, 2, 31, 9, 5),
    ...operation,
  } as OutboxOperation;
  // What an action has when a sample says nothing more. It is spread before `about`, so that a
  // given label, page or list of differences wins.
  const unknown = { label: undefined, page: undefined, differences: [], waiting: [] };
  return { operations: [main], main, ...unknown, ...about };
}

/**
 * For differences that name no record of their own, unlike the two stock lines, which each name an
 * item.
 */
const its = { record: undefined };
/**
 * `as const` keeps `kind` as the literal 'code' instead of any string. The id is fixed, so an
 * action can have one such difference only.
 */
const inStatus = (codes: Difference['codes']) =>
  ({ id: 'status', field: 'status', kind: 'code', codes }) as const;
/**
 * `standing` is null because these movements were refused at creation, so there is no earlier
 * quantity to compare with.
 */
const inStock = { field: 'qty', kind: 'integer', standing: null } as const;
const page = { table: 'cases', id: '1' };
/**
 * Used twice below: as what waits for the refused customer, and as an entry of its own at the end
 * of the list.
 */
const blocked = refusedAction(
  { entity: 'payments', op: 'create', state: 'blocked' },
  { label: 'PAY-000093' },
);
/**
 * The entries vary in state, in having an error code, a detail or neither, and in having a page or
 * differences. Nothing derives the differences from the JSON strings, so both must be kept in step
 * by hand: the repair has "inspected" in `changes` and "waiting_parts" in `serverRecord`, and
 * repeats them as `given` and `standing`.
 */
const refused = [
  refusedAction(
    { entity: 'sales', op: 'create', state: 'rejected', errorCode: 'discount_limit_exceeded' },
    { label: 'VTE-000118' },
  ),
  refusedAction(
    { entity: 'stock_movements', op: 'create', state: 'rejected', errorCode: 'branch_not_allowed' },
    {
      label: 'Écran iPhone 13',
      differences: [
        { ...inStock, id: '1', record: 'Écran iPhone 13', given: 5 },
        { ...inStock, id: '2', record: 'Batterie Galaxy A54', given: 12 },
      ],
    },
  ),
  refusedAction(
    { entity: 'customers', op: 'create', state: 'rejected' },
    { label: 'Yasmine Bensalem', waiting: [blocked] },
  ),
  refusedAction(
    {
      entity: 'cases',
      op: 'transition',
      state: 'conflict',
      errorCode: 'stale_status',
      changes: '{"status":"inspected"}',
      meta: '{"from":"in_progress","requote":{"reason":"hidden_fault"}}',
      serverRecord: '{"status":"waiting_parts"}',
    },
    {
      label: 'MNT-000412',
      page,
      differences: [
        { ...its, ...inStatus(caseStatuses), given: 'inspected', standing: 'waiting_parts' },
        { ...its, id: '2', field: 'proposed_price', kind: 'money', given: 1_200_000, standing: 900_000 },
        {
          ...its,
          id: '3',
          field: 'diagnosis',
          kind: 'string',
          given: 'Dalle et connecteur de charge',
          standing: null,
        },
      ],
    },
  ),
  refusedAction(
    {
      entity: 'used_devices',
      op: 'transition',
      state: 'conflict',
      errorCode: 'stale_status',
      changes: '{"status":"returned_to_seller"}',
      meta: '{"from":"in_stock","refund_amount":1500000,"refund_method":"cash"}',
    },
    { label: 'OCC-000014', page: { table: 'used_devices', id: '1' } },
  ),
  refusedAction(
    {
      entity: 'quotes',
      op: 'update',
      state: 'conflict',
      errorCode: 'quote_invalid_transition',
      meta: '{"action":"decision"}',
    },
    {
      label: 'DEV-000031',
      page: { table: 'quotes', id: '1' },
      differences: [{ ...its, ...inStatus(quoteStatuses), given: 'refused', standing: 'accepted' }],
    },
  ),
  refusedAction(
    { entity: 'payments', op: 'delete', state: 'rejected', errorDetail: 'La caisse est clôturée.' },
    { page },
  ),
  blocked,
];
/**
 * The error code is a key of fileRefusals in texts.ts, so this sample has a specific explanation
 * available.
 */
const files: RefusedFile[] = [
  {
    id: '1',
    mime: 'image/heic',
    createdAt: Date.UTC(2026, 2, 31, 9, 5),
    errorCode: 'attachment_too_large',
    reference: 'MNT-000412',
  },
];
/**
 * The kind 'row' makes the card speak of an edit, since only 'tombstone' counts as a deletion
 * there. The reason is shown untranslated.
 */
const unsaved: Partial<UnsavedRecord> = {
  entity: 'parts',
  entityId: '1',
  kind: 'row',
  lastSeenAt: Date.UTC(2026, 2, 31, 9, 5),
  reason: 'FormatException: sell_price: expected an integer',
};

/**
 * `some` decides the data, the name and the height together. Keys must be strings or numbers in
 * React, so the boolean is converted. The unsaved records come from an async function, while the
 * other two overrides return a finished state at once.
 */
export function SyncIssuesGallery() {
  return [true, false].map((some) => (
    <Sample key={String(some)} name={some ? 'some' : 'none'} wide>
      <Screen height={some ? 900 : 400}>
        <SampleApp
          overrides={[
            override(refusedActionsProvider, () => ({ status: 'data', data: some ? refused : [] })),
            override(refusedFilesProvider, () => ({ status: 'data', data: some ? files : [] })),
            override(unsavedRecordsProvider, async () => (some ? [unsaved] : [])),
          ]}
        >
          <SyncIssuesScreen />
        </SampleApp>
      </Screen>
    </Sample>
  ));
}
