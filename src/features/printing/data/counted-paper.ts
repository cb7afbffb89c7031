import type { Container } from '#core/providers/index.ts';
import type { DocumentOutput } from '#documents/document.ts';
import type { PrintOptions } from '#documents/print-document.ts';
import { subjectPrintsProvider } from '#printing/log/subject-prints.ts';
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
 *     countedPaper(container, sale.id, {
 *       type: 'sale_receipt',
 *       write: (options) => buildSaleReceiptDocument(sale, options), // { settings, printCount }
 *     });
 */
export function countedPaper(
  container: Container,
  id: string,
  { write, writeCopies, handedOut, knownPrints = 0, ...paper }: CountedPaper,
): PrintSubject {
  const prints = container.read(subjectPrintsProvider);
  const printCount = Math.max(knownPrints, prints.count(id));
  return {
    ...paper,
    isDuplicate: printCount > 0,
    write: (settings) => write({ settings, printCount }),
    writeCopies: writeCopies && ((settings) => writeCopies({ settings, printCount })),
    async handedOut(how) {
      await prints.add(id, 1);
      await handedOut?.(how);
    },
  };
}
