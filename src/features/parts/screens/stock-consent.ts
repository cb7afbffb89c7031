import { refusedFields } from '#core/api/refused-fields.ts';
import type { Container } from '#core/providers/index.ts';
import { decidedOn } from '#core/seen/decided-on.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { StockConsent } from '../data/catalogue/part-api.ts';

interface Question {
  /** The pieces that are left, as far as this device knows. */
  readonly stock: number;
  readonly title: string;
  readonly message: string;
  readonly confirmLabel: string;
}

/**
 * Does something after which nobody counts the remaining pieces of a part. The member has to agree if there are any, and the
 * server asks if it knows of more. Resolves to false if they do not agree.
 */
export async function withStockConsent(
  container: Container,
  { stock, message, ...question }: Question,
  act: (consent: StockConsent) => Promise<void>,
): Promise<boolean> {
  const agrees = (asked: string) => confirmDanger(container, { ...question, message: asked });
  if (stock !== 0) {
    if (!(await agrees(message))) return false;
    return (await decidedOn(container, { stock }, (seen) => act({ confirm: true, seen }))) !== false;
  }
  try {
    await act({ confirm: false });
  } catch (error) {
    const asked = refusedFields(error)?.get('confirm');
    if (asked === undefined) throw error;
    if (!(await agrees(asked))) return false;
    await act({ confirm: true });
  }
  return true;
}
