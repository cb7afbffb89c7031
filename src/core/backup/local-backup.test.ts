/*
 * Backs up and restores simulated devices, then checks what arrives, what is refused and what a
 * failure leaves behind. Each `deviceToLose()` is a separate device, and calling its result starts
 * the app on it. Files come from `backUp`, which takes the app's own path, or from `craft`, which
 * feeds the packer directly to get properly sealed files with contents of the test's choosing.
 * `archiveIn` decrypts with Node's crypto, so the format is not checked by the code that wrote it.
 * Whether a restore took effect is judged by the customers that `names` finds.
 */
import { createDecipheriv, pbkdf2Sync } from 'node:crypto';
import { expect, it, onTestFinished, vi } from 'vitest';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { schemaVersion } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { sales } from '#core/db/tables/sales.ts';
import { someRow } from '#core/db/test-database.ts';
import { fileStoreProvider } from '#core/device/capabilities.ts';
import { attachmentVaultProvider } from '#core/files/attachment-vault.ts';
import { deviceToLose } from '#core/files/device-to-lose.ts';
import type { Container } from '#core/providers/index.ts';
import { nextReference } from '#core/sync/reference-numbers.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { writeState } from '#core/sync/sync-state.ts';
import { HOUR } from '#core/time/durations.ts';
import { unzip } from '#core/zip/test-unzip.ts';
import { type BackupErrorCode, BackupException } from './backup-exception.ts';
import { sealedByPassword } from './format/container.ts';
import { packerProvider } from './format/packer.ts';
import { localBackupProvider } from './local-backup.ts';

const password = 'brise-marine';

async function backUp(device: Container): Promise<Blob> {
  return device.read(localBackupProvider).createEncryptedBackup(password);
}

async function names(device: Container): Promise<string[]> {
  const rows = await device
    .read(appDatabaseProvider)
    .all(sql`SELECT * FROM ${customers} ORDER BY name`, pick(customers, 'name'));
  return rows.map(({ name }) => name);
}

/** Opens the file like another program, which only knows its format. */
async function archiveIn(file: Blob): Promise<Buffer> {
  const bytes = Buffer.from(await file.arrayBuffer());
  // "TVXB", then 1 for a file sealed by password, then the hash rounds with the highest byte
  // first: 0x0001d4c0 is 120,000. Backups already made depend on this layout.
  expect(bytes.subarray(0, 9).toString('hex')).toBe('54565842' + '01' + '0001d4c0');
  const key = pbkdf2Sync(password, bytes.subarray(9, 25), 120_000, 32, 'sha256');
  // The salt fills bytes 9 to 24 and the nonce 25 to 36, so the ciphertext starts at 37 and ends
  // before the 16 bytes of the tag.
  const cipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(25, 37));
  cipher.setAuthTag(bytes.subarray(-16));
  // `final` throws if the tag does not match, so this also proves the tag right.
  return Buffer.concat([cipher.update(bytes.subarray(37, -16)), cipher.final()]);
}

it('holds the rows as they are stored and the photos, without what a new shop tries out', async () => {
  const device = deviceToLose()();
  const database = device.read(appDatabaseProvider);
  // Marks the customer `tried` as a sample. The backup must drop that customer and also
  // `demo-sale`, which refers to it, but keep the sale whose customer is null.
  await writeState(database, 'onboarding.sample_ids', JSON.stringify({ customers: ['tried'], parts: [] }));
  await database.batch([
    someRow(customers, { id: 'tried' }),
    someRow(customers, { id: 'amel', name: 'Amel “Nour”\n', isVip: true }),
    someRow(cases, { id: 'demo', isDemo: true }),
    someRow(attachments, { id: 'demo-photo', kind: 'document', caseId: 'demo' }),
    someRow(attachments, { id: 'photo', kind: 'document' }),
    // A sale without a customer.
    someRow(sales, { id: 'sale', customerId: null }),
    someRow(sales, { id: 'demo-sale', customerId: 'tried' }),
  ]);
  const photo = 'photo '.repeat(20_000);
  await device.read(attachmentVaultProvider).write('shop', 'photo', 'full', Buffer.from(photo));

  const archive = await archiveIn(await backUp(device));
  // A line break inside a value is escaped in JSON, so splitting is safe even for the name that
  // ends in one. The filter drops the empty text after the last line, and makes an empty file give
  // no rows.
  const rows = (table: string) => unzip(archive, `data/${table}.jsonl`).split('\n').filter(Boolean);
  expect(rows('customers').map((line) => JSON.parse(line))).toMatchObject([
    { id: 'amel', name: 'Amel “Nour”\n', is_vip: 1, deleted_at: null },
  ]);
  expect(rows('sales').map((line) => JSON.parse(line).id)).toEqual(['sale']);
  // The list of samples was written to this table above, yet it must not travel with the backup.
  expect(rows('sync_state')).toEqual([]);
  expect(unzip(archive, 'attachments/photo')).toBe(photo);
  const manifest = JSON.parse(unzip(archive, 'manifest.json'));
  expect(Object.keys(manifest)).toEqual([
    'tenant_id',
    'schema_version',
    'app_version',
    'created_at',
    'row_counts',
    'sha256',
  ]);
  // One attachment, because `demo-photo` goes with its demo case. A table without rows is still
  // listed, with 0.
  expect(manifest.row_counts).toMatchObject({ attachments: 1, quotes: 0 });
  expect(Object.keys(manifest.row_counts)).toHaveLength(42);
  // Hashes are noted in the order in which files are finished: first one for each of the 42
  // tables, then the photos. The manifest has none, as it is written with the hashes already
  // inside.
  expect(Object.keys(manifest.sha256).slice(42)).toEqual(['attachments/photo']);
});

/** A backup whose content was made up by somebody who knows the password. */
async function craft(files: Readonly<Record<string, string>>, manifest: object): Promise<Blob> {
  // The packer seals and hashes whatever it is told, so a refusal of such a file comes from its
  // contents and not from a broken seal.
  const packer = await deviceToLose()().read(packerProvider)();
  await packer.tell({ sealing: await sealedByPassword(password) });
  for (const [name, piece] of Object.entries(files)) await packer.tell({ name, piece });
  const usual = {
    tenant_id: 'shop',
    schema_version: schemaVersion,
    created_at: '2026-01-05T09:30:12Z',
    row_counts: {},
  };
  // The given fields come last and replace the usual ones. Only this step returns the file.
  return (await packer.tell({ manifest: { ...usual, ...manifest } }))!;
}

it('leaves out what belongs to another shop', async () => {
  const row = { name: 'Amel', created_at: 1, updated_at: 1 };
  // Both rows have the same name, so a row of the other shop that slipped through would show as a
  // second `Amel`.
  const rows = ['shop', 'other'].map((tenant_id) => JSON.stringify({ ...row, id: tenant_id, tenant_id }));
  const device = deviceToLose()();
  // The lines end in CRLF here and the last has no line end; both must be readable.
  const file = await craft({ 'data/customers.jsonl': rows.join('\r\n') }, {});
  await device.read(localBackupProvider).restore(file, password);
  expect(await names(device)).toEqual(['Amel']);
});

/**
 * Overwrites bytes in place, so the size stays the same and only the content is wrong.
 */
const changed = async (file: Blob, at: number, ...bytes: number[]) =>
  new Blob([file.slice(0, at), Uint8Array.from(bytes), file.slice(at + bytes.length)]);

// Offset 10 lies in the salt, which gives another key, so the first letters do not decrypt to `PK`
// and it looks like a wrong password. A cut or a change at 300 leaves those letters intact and
// fails at the tag instead. 52 bytes are one fewer than head, nonce and tag need (25 + 12 + 16).
// Four bytes of 255 ask for 4,294,967,295 rounds, refused before any hashing. `1e999` is valid
// JSON but parses to `Infinity`.
it.each<[string, BackupErrorCode, (file: Blob) => Blob | Promise<Blob>]>([
  ['has another password', 'wrongPassword', (file) => changed(file, 10, 1, 2, 3)],
  ['is cut off', 'corrupt', (file) => file.slice(0, file.size - 1)],
  ['is hardly there', 'corrupt', (file) => file.slice(0, 52)],
  ['was changed in the middle', 'corrupt', (file) => changed(file, 300, 0, 1, 2, 3)],
  ['is something else', 'corrupt', () => new Blob([new Uint8Array(1000)])],
  ['is for the support', 'corrupt', (file) => changed(file, 4, 2)],
  ['would keep the device busy for hours', 'corrupt', (file) => changed(file, 5, 255, 255, 255, 255)],
  ['is of a newer app', 'newerSchema', () => craft({}, { schema_version: schemaVersion + 1 })],
  ['is of another shop', 'otherTenant', () => craft({}, { tenant_id: 'other' })],
  ['names a folder as its shop', 'corrupt', () => craft({}, { tenant_id: '../shop' })],
  ['lacks its manifest', 'corrupt', () => craft({}, { created_at: null })],
  ['holds a row that is none', 'corrupt', () => craft({ 'data/customers.jsonl': '[1]\n{"id":' }, {})],
  [
    'holds a number that is none',
    'corrupt',
    () => craft({ 'data/sync_state.jsonl': '{"key":"a","value":1e999}' }, {}),
  ],
  [
    'holds a row twice',
    'corrupt',
    () => craft({ 'data/sync_state.jsonl': '{"key":"a","value":"b"}\n'.repeat(2) }, {}),
  ],
])('refuses a backup that %s, and leaves everything as it was', async (_, code, spoil) => {
  const source = deviceToLose()();
  await source.read(appDatabaseProvider).run(someRow(customers, { id: 'amel', name: 'Amel' }));
  const file = await spoil(await backUp(source));
  const device = deviceToLose()();
  // Put straight into the database and not through the sync writer, so it does not count as work
  // done on this device. Otherwise `notEmpty` could hide the expected code.
  await device.read(appDatabaseProvider).run(someRow(customers, { id: 'pulled', name: 'Karim' }));
  const error = await device
    .read(localBackupProvider)
    .restore(file, password)
    .catch((reason) => reason);
  // An error of another kind is compared as it is, so the failed test shows it. A restore that
  // succeeds gives undefined and fails too.
  expect(error instanceof BackupException ? error.code : error).toBe(code);
  expect(await names(device)).toEqual(['Karim']);
});

it('changes nothing where the photos find no room', async () => {
  const source = deviceToLose()();
  await source.read(appDatabaseProvider).run(someRow(attachments, { id: 'photo', kind: 'document' }));
  await source.read(attachmentVaultProvider).write('shop', 'photo', 'full', new Uint8Array(10));
  const device = deviceToLose()();
  await device.read(appDatabaseProvider).run(someRow(customers, { id: 'pulled', name: 'Karim' }));
  // Storing the photo fails, and by then no row may have been replaced.
  device.read(fileStoreProvider).write = () => Promise.reject(new Error('no space left on device'));
  await expect(device.read(localBackupProvider).restore(await backUp(source), password)).rejects.toThrow(
    'no space',
  );
  expect(await names(device)).toEqual(['Karim']);
});

it('does not take the place of what somebody did on this device', async () => {
  const file = await backUp(deviceToLose()());
  const device = deviceToLose()();
  // The sync writer records this as a change made here, unlike the rows that other tests put
  // directly into the database.
  await device.read(syncWriterProvider).create(customers, { name: 'Yasmine' });
  await expect(device.read(localBackupProvider).restore(file, password)).rejects.toThrow('notEmpty');
  expect(await names(device)).toEqual(['Yasmine']);
});

it('restores all or nothing, whenever the app ends', async () => {
  const source = deviceToLose()();
  await source.read(syncWriterProvider).create(customers, { name: 'Amel' });
  const file = await backUp(source);
  const start = deviceToLose();
  await start()
    .read(appDatabaseProvider)
    .run(someRow(customers, { id: 'pulled', name: 'Karim' }));
  // Each round lets the app get further before it ends. Karim must survive until a restore goes
  // through completely. A half-finished one that left no customers, or others, would end the loop
  // and fail the check below.
  for (let calls = 1; (await names(start()))[0] === 'Karim'; calls++) {
    await start(calls)
      .read(localBackupProvider)
      .restore(file, password)
      .catch(() => {});
  }
  expect(await names(start())).toEqual(['Amel']);
});

it('gives out no number that stands on a paper since it was made, also if it is restored once more', async () => {
  // Only the date is faked, so real timers that the restore may wait for still run.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const file = await backUp(deviceToLose()());
  // Stands for a number given out after the backup was made, which the backup cannot know of.
  const numbers = ['VTE-00-000001'];
  // The same file is restored on two fresh devices, the second an hour later by the clock. Neither
  // may repeat the number above or the other's.
  for (const later of [0, HOUR]) {
    vi.setSystemTime(Date.now() + later);
    const device = deviceToLose()();
    await device.read(localBackupProvider).restore(file, password);
    numbers.push(await device.read(syncWriterProvider).transaction(nextReference, 'sale'));
  }
  expect(new Set(numbers).size, numbers.join()).toBe(3);
});
