/*
 * Tests what the import API sends and how it reads answers, without a network. `apiTo` builds the
 * API on a client and server actions that give one fixed answer, and keeps the requests for the
 * test to look at.
 */
import { expect, it } from 'vitest';
import { errorOfAnswer } from '#core/api/api-error.ts';
import type { ApiRequest } from '#core/api/api-request.ts';
import { answerTo } from '#core/api/own-answer.ts';
import { errorText } from '#core/l10n/error-text.ts';
import { createImportApi } from './import-api.ts';
import { readJob } from './import-job.ts';

/** A server that always gives the same answer, and the requests that it received. */
function apiTo(answer: unknown) {
  const requests: ApiRequest[] = [];
  const give = async <Answer>(request: ApiRequest<Answer>) => {
    requests.push(request);
    // An answer that is an error is thrown, as a failed call would do.
    if (answer instanceof Error) throw answer;
    return answerTo(request, answer);
  };
  // `send` stands apart: it gives a small file whatever the answer is, and its requests are not
  // recorded.
  const client = { call: give, send: async () => new Response('a;b') };
  return { requests, api: createImportApi(client, { act: give, change: give, ask: give }) };
}

it('reads what it can of an import', () => {
  // Values that this client does not know fall back: the status to `pending`, the strategy `merge`
  // to `skip`, the missing type to `customers`. The mapping drops 7, which is not text, while a
  // header's 2024 becomes '2024'.
  const job = readJob({
    id: 'a',
    status: 'archived',
    strategies: ['skip', 'merge'],
    mapping: { Nom: 'name', Prix: 7 },
    totals: { valid: 12.7, errors: '3' },
    headers: [{ name: 2024, samples: [0, null] }, 'x'],
  });
  expect(job).toMatchObject({
    type: 'customers',
    status: 'pending',
    strategies: ['skip', 'skip'],
    mapping: { Nom: 'name' },
    totals: { valid: 12 },
    headers: [{ name: '2024', samples: ['0', ''] }],
  });
  // Checked apart, as `toMatchObject` ignores additional keys. The text '3' is no whole number, so
  // its entry is dropped and not counted as 0.
  expect(job.totals.errors).toBeUndefined();
});

it('sends a file as it is, and how to read it only where somebody said so', async () => {
  const { api, requests } = apiTo({ data: { id: 'a', user: {} } });
  const upload = { id: 'key', type: 'parts', file: new File(['é'], 'Pièces.CSV') } as const;
  await api.upload({ ...upload, encoding: undefined });
  await api.upload({ ...upload, encoding: 'windows-1256' });
  const [first, second] = requests.flatMap(({ body }) => (body instanceof FormData ? body : []));
  // `get` gives null for a field that was never appended.
  expect([first?.get('encoding'), second?.get('encoding')]).toEqual([null, 'windows-1256']);
  expect(first?.get('file')).toMatchObject({ name: 'Pièces.CSV', type: 'text/csv' });
});

it("tells a refusal in the server's own words", async () => {
  const body = JSON.stringify({ code: 'import_file_empty', detail: 'Aucune ligne à importer.' });
  const { api } = apiTo(errorOfAnswer(422, new Headers(), body));
  const error = await api.run('a').catch((thrown) => thrown);
  expect(errorText('fr', error)).toBe('Aucune ligne à importer.');
});

it('names the files that it fetches by what they are', async () => {
  const { api } = apiTo({});
  expect(await api.template('parts', 'ar', 'csv')).toMatchObject({
    name: 'modele-parts-ar.csv',
    type: 'text/csv',
  });
  // The unknown type is read as `customers` before it gets into the name, so nothing of '../b' is
  // left in it.
  expect((await api.refusedRows(readJob({ id: '../a', type: '../b' }))).name).toBe(
    'import-customers-erreurs.xlsx',
  );
});
