import type { ImportType } from '#core/codes/imports.ts';
import { type ImportAnswer, importsOver } from '../file-importer.ts';
import { offeredTo, type Shop, type Work } from './work.ts';

const importFile =
  (type: ImportType, linesOf: (shop: Shop) => readonly string[]): Work =>
  async (shop) => {
    const { upload, check, run } = importsOver(shop.api);
    const choices = {
      duplicate_strategy: 'update',
      options: { update_quantities: shop.random.chance(0.8) },
      branch_id: shop.branchId,
    };
    const { status } = await run(await check(await upload(type, linesOf(shop).join('\n')), choices));
    if (status !== 'completed') throw new Error(`An import ended as ${status}`);
  };

/** Imports parts that are already in stock, and a new one. */
const importParts = importFile('parts', ({ random, news }) => [
  'Référence;Désignation;Quantité',
  ...['Écran', 'Batterie'].map((name) => `${name};${name};${random.below(9)}`),
  `P-${news};Pièce ${news};3`,
]);

const importCustomers = importFile('customers', ({ news }) => [
  'Nom;Téléphone',
  `Client ${news};${550_000_000 + news}`,
]);

/** Undoes any import that can still be undone. */
const takeBack: Work = async ({ api, random }) => {
  const { call, undo } = importsOver(api);
  const jobs = (await call('GET', '')) as unknown as readonly ImportAnswer[];
  const undoable = jobs.filter((job) => job.undo_available);
  if (undoable.length === 0) return;
  const { status } = await undo(random.pick(undoable));
  if (status !== 'undone') throw new Error(`An import that was taken back is ${status}`);
};

export const importWork = offeredTo(['data.import'], importParts, importCustomers, takeBack, takeBack);
