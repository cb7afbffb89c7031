import { readObject } from '#core/data/json.ts';
import { oneByOne } from '#core/data/one-by-one.ts';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';

const key = 'documents.subject_prints';

export interface SubjectPrints {
  count(subjectId: string): number;
  add(subjectId: string, prints: number): Promise<void>;
}

/**
 * How often this device has printed a document for a sale, a used device, a quote or a payment, by its id.
 *
 *     await container.read(subjectPrintsProvider).add(sale.id, 1);
 */
export const subjectPrintsProvider = service('subjectPrints', (ref): SubjectPrints => {
  const store = ref.read(preferencesStoreProvider);
  const inTurn = oneByOne();
  const count = (subjectId: string): number => {
    const stored = readObject(store.read(key))[subjectId];
    return typeof stored === 'number' ? Math.trunc(stored) : 0;
  };
  return {
    count,
    add: (subjectId: string, prints: number) =>
      inTurn(async () => {
        const counts = Object.entries(readObject(store.read(key))).filter(([, n]) => typeof n === 'number');
        const next = { ...Object.fromEntries(counts), [subjectId]: count(subjectId) + prints };
        await store.write(key, JSON.stringify(next));
      }),
  };
});
