import { type ReferenceSequence, referenceSequences } from '#core/sync/references.ts';
import type { Member } from '../accounts/member.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { reserveRange } from '../sync/reference-ranges.ts';

/** `documentNumber('FAC', 12)` is `FAC-000012`. */
export function documentNumber(prefix: string, sequence: number): string {
  return `${prefix}-${String(sequence).padStart(6, '0')}`;
}

/** The number at the end of a document's: 12 of `FAC-000012`, 0 where there is none. */
export function sequenceOf(number: string | null | undefined): number {
  return Number(/\d+$/.exec(number ?? '')?.[0] ?? 0);
}

/** The next number of a document that the server makes itself. */
export async function nextNumber(
  shop: ShopWriter,
  holder: Pick<Member, 'tenantId' | 'deviceId'>,
  sequence: ReferenceSequence,
): Promise<string> {
  const range = await reserveRange(shop.tx, holder, sequence, shop.now, 1);
  return documentNumber(referenceSequences[sequence], range.range_start);
}

/**
 * Numbers for documents that the server makes many of. They are reserved together once the first is asked for.
 *
 *     const nextReference = numberSeries('case_reference', () => repairs.length);
 *     for (const repair of repairs) await shop.create(cases, { ...repair, reference: await nextReference(shop, member) });
 */
export function numberSeries(sequence: ReferenceSequence, count: () => number) {
  let next: number | undefined;
  return async (shop: ShopWriter, holder: Pick<Member, 'tenantId' | 'deviceId'>): Promise<string> => {
    next ??= (await reserveRange(shop.tx, holder, sequence, shop.now, count())).range_start;
    return documentNumber(referenceSequences[sequence], next++);
  };
}

export type NumberSeries = ReturnType<typeof numberSeries>;
