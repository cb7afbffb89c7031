import { stockMovements } from '#core/db/tables/stock-movements.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { atRightTime } from '../../sync/server-time.ts';
import { costOfMovement } from './hidden-costs.ts';

/** What a device does not know of a movement, or has wrong: the time, and what the pieces cost. */
export const movementStep: Step = async (shop, operation) => {
  if (operation.op !== 'create') return;
  const movement = (await shop.read(stockMovements, operation.entity_id))!;
  await shop.updateIfChanged(stockMovements, movement, {
    occurredAt: atRightTime(movement.occurredAt, operation),
    unitCost: await costOfMovement(shop, movement),
  });
};
