/*
 * Builds a support export from a seeded database and opens it by hand with Node's crypto and the
 * private key, so the byte layout and key derivation are checked apart from the code that seals.
 * The other tests cover a build without a key and the texts that `readSupportKey` takes or
 * refuses. A fresh key pair is made for each run of the module and shared by its tests.
 */
import { createDecipheriv, createPublicKey, diffieHellman, generateKeyPairSync, hkdfSync } from 'node:crypto';
import { expect, it } from 'vitest';
import { appConfig, appConfigProvider } from '#core/config/app-config.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { customers } from '#core/db/tables/customers.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { Container, override } from '#core/providers/index.ts';
import { writeState } from '#core/sync/sync-state.ts';
import { unzip } from '#core/zip/test-unzip.ts';
import { buildSupportArchive, canExportForSupportProvider } from './support-archive.ts';
import { readSupportKey } from './support-key.ts';

const support = generateKeyPairSync('x25519');
/**
 * In a JWK the 32 bytes stand as 43 letters of URL-safe Base64 without padding. The tests add the
 * `=` themselves, to show that it is allowed.
 */
const publicKey = support.publicKey.export({ format: 'jwk' }).x!;

/** A device that nobody is signed in to any more, with a shop's data. */
async function revokedDevice(supportKey: string): Promise<Container> {
  const database = testDatabase();
  await writeState(database, 'tenant_id', 'shop');
  await database.run(someRow(customers, { id: 'amel' }));
  return new Container([
    override(appDatabaseProvider, () => database),
    override(appConfigProvider, () => ({ ...appConfig(), supportKey })),
  ]);
}

it('gives a device that is about to be erased a file that the support alone can open', async () => {
  const device = await revokedDevice(`2026-01:${publicKey}=`);
  expect(await device.load(canExportForSupportProvider)).toBe(true);
  const file = Buffer.from(await (await buildSupportArchive(device)).arrayBuffer());
  // The 13 bytes are four letters, two single bytes and the seven characters of the key's name.
  // The offsets below hold only for a name of that length.
  expect(file.subarray(0, 13).toString('latin1')).toBe('TVXB\x02\x072026-01');

  const theirs = file.subarray(13, 45);
  const jwk = { kty: 'OKP', crv: 'X25519', x: theirs.toString('base64url') };
  const agreed = diffieHellman({
    privateKey: support.privateKey,
    publicKey: createPublicKey({ key: jwk, format: 'jwk' }),
  });
  // The order counts: the file's own public key comes first, then the support's. Swapped, they
  // would give another key, and decryption would fail.
  const salt = Buffer.concat([theirs, Buffer.from(publicKey, 'base64url')]);
  const key = Buffer.from(hkdfSync('sha256', agreed, salt, 'tolvan-ix support export v2', 32));
  const cipher = createDecipheriv('aes-256-gcm', key, file.subarray(45, 57));
  // The last 16 bytes are the GCM tag. It must be set before `final()`, which throws if the key,
  // the nonce or one byte of the content differs.
  cipher.setAuthTag(file.subarray(-16));
  const archive = Buffer.concat([cipher.update(file.subarray(57, -16)), cipher.final()]);
  // The file has one JSON object a line, so parsing it whole works only because the shop has a
  // single customer.
  expect(JSON.parse(unzip(archive, 'data/customers.jsonl'))).toMatchObject({ id: 'amel' });
});

it('offers none where the app was built without a key', async () => {
  const device = await revokedDevice('');
  expect(await device.load(canExportForSupportProvider)).toBe(false);
  await expect(buildSupportArchive(device)).rejects.toThrow('No support key');
});

it.each([
  [` 2026-01 : ${publicKey}= `, '2026-01'],
  [`2026-01${publicKey}`, undefined],
  [`:${publicKey}`, undefined],
  [`2026-01:${publicKey.slice(1)}`, undefined],
  ['2026-01:no key', undefined],
])('reads %j as the key %s', (text, keyId) => {
  // Spaces around the name and the key are dropped. The refused texts have no colon, an empty
  // name, a key of 42 letters instead of 43, and a key that is too short with a space in it.
  expect(readSupportKey(text)?.keyId).toBe(keyId);
});
