import { type RepullContext, repullTables } from './repull.ts';
import { revealValues } from './reveal-values.ts';

/** Brings this device what its member may see since their rights changed, or since they took over from another one. */
export async function fetchAgain(context: RepullContext): Promise<void> {
  await repullTables(context);
  await revealValues(context);
}
