/*
 * Saves, loads and removes a small form through draft stores, then looks at the preferences and
 * files beneath them to see what is left there. Each test has a device of its own. Calling `start`
 * again plays the part of a restart: the new store finds what an earlier one wrote.
 */
import { expect, it } from 'vitest';
import { testDraftStore } from './test-draft-store.ts';

interface Form {
  readonly code: string;
  readonly photos: readonly { readonly bytes?: Uint8Array }[];
}

const photo = (text: string) => ({ bytes: new TextEncoder().encode(text) });
const front = photo('front');
const back = photo('back');
const form: Form = { code: 'zigzag', photos: [front, back] };

const device = () =>
  testDraftStore<Form>({
    encode: (form) => form,
    decode: ({ code, photos }) => ({ code: String(code), photos: photos as Form['photos'] }),
  });

it('brings a form back with its photos after a restart, and nobody can read them on the disk', async () => {
  const { preferences, files, start } = device();
  await start().save(form);
  expect(await start().load()).toEqual(form);

  const stored = await Promise.all((await files.list('drafts')).map(({ name }) => files.read(name)));
  expect(stored).toHaveLength(2);
  // The files are decoded as text so that one pattern covers both places: photo bytes stored as
  // they are would show up as "front" or "back".
  const disk = [preferences.read('draft'), ...stored.map((bytes) => new TextDecoder().decode(bytes))].join();
  expect(disk).not.toMatch(/zigzag|front|back/);
});

it('leaves nothing behind: no photo that was taken out, no draft that was removed, nothing after a crash', async () => {
  const { preferences, files, start } = device();
  const namesOfFiles = async () => (await files.list('drafts')).map(({ name }) => name);
  const drafts = start();
  await drafts.save(form);
  const both = await namesOfFiles();
  await drafts.save({ ...form, photos: [back] });
  // The name that remains must be one of the first two, so the photo that stayed keeps its file.
  expect(both).toEqual(expect.arrayContaining(await namesOfFiles()));
  expect(await namesOfFiles()).toHaveLength(1);

  // The app ended between a draft and its files.
  await preferences.delete('draft');
  // Without a text, `load` waits for `remove`, so the files are already gone when the next line
  // looks.
  expect(await start().load()).toBeUndefined();
  expect(await namesOfFiles()).toEqual([]);

  await start().save(form);
  await start().remove();
  expect([preferences.keys(), await namesOfFiles()]).toEqual([[], []]);
});

it('does without a photo that was lost, and reads what an earlier version left open', async () => {
  const { preferences, files, start } = device();
  await start().save(form);
  await files.delete('drafts');
  // A lost photo leaves an empty object in its place, so the form still has two entries.
  expect(await start().load()).toEqual({ code: 'zigzag', photos: [{}, {}] });

  await preferences.write('draft', '{"code":"1234","photos":[]}');
  expect(await start().load()).toEqual({ code: '1234', photos: [] });
});
