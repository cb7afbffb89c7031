/*
 * Checks that the leading bytes decide the name: PK keeps a.zip, while plain text turns it into
 * a.csv.
 */
import { expect, it } from 'vitest';
import { exportedFile } from './exported-file.ts';

it.each([
  ['PK\u0003\u0004', 'a.zip', 'a.zip', 'application/zip'],
  ['Numéro;Total', 'a.zip', 'a.csv', 'text/csv'],
  ['%PDF', 'a.pdf', 'a.pdf', 'application/pdf'],
])('names a file that begins with %j by what it is', (content, usual, name, type) => {
  expect(exportedFile(new TextEncoder().encode(content), usual)).toMatchObject({ name, type });
});
