import type { Container } from '#core/providers/index.ts';
import type { DocumentOutput } from '#documents/document.ts';
import type { PrintOptions } from '#documents/print-document.ts';
import { subjectPrintsProvider } from '#printing/log/subject-prints.ts';
import type { PrintSubject } from './print-subject.ts';

type Options = Required<Omit<PrintOptions, 'zone'>>;

interface CountedPaper extends Omit<PrintSubject, 'isDuplicate' | 'write' | 'writeCopies'> {
  write(options: Options): DocumentOutput;
  writeCopies?: ((options: Options) => readonly DocumentOutput[]) | undefined;
  /** How often it was printed anywhere, where the server says so. */
  readonly knownPrints?: number;
}

/**
 * A paper that is marked as a duplicate once it was printed before. This device counts that by the id of what it is about.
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
