import type { Container } from '#core/providers/index.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { notChanged } from '../../data/edits/case-edit-refused.ts';

/** Runs a change to a repair, and shows whether it was saved. */
export async function runEdit(
  container: Container,
  edit: () => Promise<unknown>,
  done: string,
): Promise<boolean> {
  try {
    await edit();
  } catch (error) {
    showFailure(container, error, notChanged);
    return false;
  }
  showSnack(container, done);
  return true;
}
