import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Container } from '#core/providers/index.ts';
import type { DocumentOutput } from '#documents/document.ts';
import type { PrintOptions } from '#documents/print-document.ts';
import { loadPaperPrints } from '#printing/log/paper-prints.ts';
import type { PrintSubject } from './print-subject.ts';

type Options = Required<Omit<PrintOptions, 'zone'>>;

interface CountedPaper extends Omit<PrintSubject, 'isDuplicate' | 'write' | 'writeCopies'> {
  write(options: Options): DocumentOutput;
  writeCopies?: ((options: Options) => readonly DocumentOutput[]) | undefined;
  /** The number of prints on all devices, if the server knows it. */
  readonly knownPrints?: number;
}

/**
 * A document that is marked as a duplicate if it was printed before. Its prints are counted on this device by `id`.
 *
 *     await countedPaper(container, sale.id, {
 *       type: 'sale_receipt',
 *       write: (options) => buildSaleReceiptDocument(sale, options), // { settings, printCount }
 *     });
 */
export async function countedPaper(
  container: Container,
  id: string,
  { write, writeCopies, handedOut, knownPrints = 0, ...paper }: CountedPaper,
): Promise<PrintSubject> {
  const prints = await loadPaperPrints(container.read(appDatabaseProvider), [id]);
  const printCount = Math.max(knownPrints, prints.count(id));
  return {
    ...paper,
    isDuplicate: printCount > 0,
    write: (settings) => write({ settings, printCount }),
    writeCopies: writeCopies && ((settings) => writeCopies({ settings, printCount })),
    async handedOut(how) {
      await prints.add(id);
      await handedOut?.(how);
    },
  };
}
