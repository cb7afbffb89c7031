/*
 * Runs `exportList` against a test database, a fixed clock and a fake server, and compares the
 * file's name, its text and the message shown. The `exported` helper builds a new container for
 * each call, so files and messages do not carry over between cases. By default its server fails
 * with a network `ApiError`, which makes the device write the file itself.
 */
import { expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { syncState } from '#core/db/tables/sync-state.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { insert } from '#core/db/write.ts';
import { deliverFileProvider } from '#core/device/capabilities.ts';
import { text } from '#core/l10n/text.ts';
import { Container, override } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { snackProvider } from '#core/ui/feedback/snack.ts';
import { exportList } from './export-list.ts';
import type { ExportTable } from './export-table.ts';
import { type ExportsApi, exportsApiProvider } from './exports-api.ts';

const sales: ExportTable<{ id: string; customerId: string }> = {
  name: 'ventes',
  columns: [{ title: text('N°', 'No.', 'رقم'), value: ({ id }) => id }],
  server: { resource: 'sales', columns: ['number'], filters: {} },
};
/**
 * The second row has an ordinary id but points to the sample customer, so it tests filtering by
 * reference.
 */
const rows = async () => [
  { id: 'sale-1', customerId: 'amel' },
  { id: 'sale-2', customerId: 'sample' },
];

/** Exports a list, and returns the file and the message that the user gets. */
async function exported({
  server = async () => {
    throw new ApiError('network', 'network_error');
  },
  load = rows,
  wanted = true,
}: {
  server?: ExportsApi['requestTableExport'];
  load?: typeof rows;
  wanted?: boolean;
} = {}) {
  const files: File[] = [];
  const container = new Container([
    override(appDatabaseProvider, testDatabase),
    override(clockProvider, () => () => Date.UTC(2026, 2, 31, 8, 5)),
    override(exportsApiProvider, () => ({ requestTableExport: server }) as ExportsApi),
    override(deliverFileProvider, () => async (file: File) => {
      files.push(file);
      return wanted;
    }),
  ]);
  // Stored before the export starts, as `exportList` reads the sample ids while it writes the
  // file.
  const samples = JSON.stringify({ customers: ['sample'], parts: [] });
  await container
    .read(appDatabaseProvider)
    .run(insert(syncState, { key: 'onboarding.sample_ids', value: samples }));
  await exportList(container, sales, load, 'csv');
  const [file] = files;
  return [file?.name, (await file?.text())?.trim(), container.read(snackProvider)?.message];
}

it('writes the list here when the server does not, without what a new shop tries out', async () => {
  // The clock says 08:05 UTC and the name says 0905, because the stamp is in the shop's time zone.
  expect(await exported()).toEqual(['ventes-20260331-0905.csv', 'N°\r\nsale-1', 'Fichier exporté']);
  // The file is still made, but a delivery that answers false leaves no message.
  expect((await exported({ wanted: false })).at(2)).toBeUndefined();
});

it('takes what the server writes, at once or later', async () => {
  const file = new File(['from there'], 'sales.csv');
  expect(await exported({ server: async () => file })).toEqual([
    'sales.csv',
    'from there',
    'Fichier exporté',
  ]);
  // An answer without a file means that the server delivers later, so the device must not write
  // one too.
  const later = await exported({ server: async () => undefined });
  expect(later).toEqual([undefined, undefined, expect.stringContaining('vous serez notifié')]);
});

it('says so when it fails, whatever the reason', async () => {
  const broken = () => Promise.reject(new TypeError('a fault of the app'));
  // The first case fails while loading rows, after the default server's `ApiError`; the second
  // throws a `TypeError` in the request, which is passed on instead of falling back to the device.
  for (const options of [{ load: broken }, { server: broken }]) {
    expect(await exported(options)).toEqual([undefined, undefined, "L'export a échoué"]);
  }
});
