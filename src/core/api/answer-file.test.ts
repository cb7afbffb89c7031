/*
 * Checks which name a downloaded file gets from its header, and that its content arrives
 * unchanged.
 */
import { expect, it } from 'vitest';
import { fileOfAnswer } from './answer-file.ts';

it.each([
  ['attachment; filename="ventes mars.xlsx"', 'ventes mars.xlsx'],
  ['attachment; filename=ventes.xlsx; size=3', 'ventes.xlsx'],
  ['attachment; filename="../../.ssh/authorized_keys"', 'authorized_keys'],
  ['attachment; filename="C:\\\\Windows\\\\ventes.xlsx"', 'ventes.xlsx'],
  ['attachment; filename=".."', 'usual.xlsx'],
  ['attachment', 'usual.xlsx'],
])('names a file of the server plainly: %s', async (header, name) => {
  // The text has no known file beginning and does not start like markup or JSON, so it passes as a
  // file.
  const answer = new Response('abc', { headers: { 'content-disposition': header } });
  const file = await fileOfAnswer(answer, { name: 'usual.xlsx', type: 'text/csv' });
  expect([file.name, await file.text()]).toEqual([name, 'abc']);
});
