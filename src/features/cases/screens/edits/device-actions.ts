/*
 * Changes single devices of a repair: marks one as not repairable, takes that mark back, or
 * removes the device. Both functions ask first, treat undefined as the user backing out, and
 * return false then without writing. Otherwise they pass the transaction to runEdit and return its
 * result.
 */
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { askReason } from '#core/ui/modal/ask-reason.tsx';
import { confirm } from '#core/ui/modal/confirm.tsx';
import { type CaseDevice, caseDeviceName } from '../../data/detail/case-device.ts';
import { markNotRepairable, removeDevice } from '../../data/edits/edit-devices.ts';
import { tellingNews } from '../moves/telling-news.ts';
import { saved } from '../moves/texts.ts';
import { runEdit } from './run-edit.ts';
import * as texts from './texts.ts';

/** Marks a device as not repairable, after asking for a reason. If it is marked already, takes that back. */
export async function changeRepairability(
  container: Container,
  caseId: string,
  device: CaseDevice,
): Promise<boolean> {
  const t = container.read(screenTextProvider);
  const name = { device: caseDeviceName(device) };
  // The stored decision picks the direction, so the same action marks a device and takes the mark
  // back.
  const isGivenUp = device.decision === 'not_repairable';
  const { title, confirm: confirmLabel } = isGivenUp ? texts.backToPending : texts.notRepairable;
  // Shared by both dialogs below, which therefore have the same test id on their main button.
  const question = {
    title: t(title, name),
    confirmLabel: t(confirmLabel),
    testIds: { primary: 'item-decision-confirm' },
  };
  // Brings two kinds of answer into one value. Taking the mark back needs no reason: confirm gives
  // true, or false, which becomes undefined. Giving up needs a reason, so askReason gives its
  // text, or undefined if the user backs out.
  const reason = isGivenUp
    ? (await confirm(container, { ...question, message: t(texts.backToPending.message) })) || undefined
    : await askReason(container, { ...question, of: `give-up-device ${device.id}`, required: true });
  if (reason === undefined) return false;
  // The true of a plain confirmation must not be stored as a reason. In the verdict, a missing
  // reason is all that tells taking back from giving up.
  const verdict = { caseId, itemId: device.id, reason: reason === true ? undefined : reason };
  const mark = () => container.read(syncWriterProvider).transaction(markNotRepairable, verdict);
  // The write goes through tellingNews inside runEdit, unlike the removal of a device below.
  return runEdit(container, () => tellingNews(container, caseId, mark), t(saved));
}

/** Removes a device from a repair that nobody has begun with. */
export async function takeOutDevice(
  container: Container,
  caseId: string,
  device: CaseDevice,
): Promise<boolean> {
  const t = container.read(screenTextProvider);
  const { title, message, confirm: confirmLabel, done } = texts.removeDevice;
  // The reason is not marked as required here, in contrast to giving a device up.
  const reason = await askReason(container, {
    of: `remove-device ${device.id}`,
    title: t(title, { device: caseDeviceName(device) }),
    message: t(message),
    confirmLabel: t(confirmLabel),
    danger: true,
    testIds: { primary: 'item-remove-confirm' },
  });
  // Compared with undefined and not by truthiness, so an empty reason still removes the device.
  if (reason === undefined) return false;
  const removal = { caseId, itemId: device.id, reason };
  return runEdit(
    container,
    () => container.read(syncWriterProvider).transaction(removeDevice, removal),
    t(done),
  );
}
