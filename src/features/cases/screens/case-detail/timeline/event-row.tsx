/*
 * Draws one event of a repair's history as a row: an icon, a title, and below it the text written
 * with the event and a line of facts. The words come from `eventWords`, while amount, time, user
 * and device are added here. The icon table is exported because the filter chips of the timeline
 * use the same icons.
 */
import {
  mdiCashMultiple,
  mdiCloudUploadOutline,
  mdiFileDocumentEditOutline,
  mdiNoteTextOutline,
  mdiPencilOutline,
  mdiPhoneOutline,
  mdiPrinterOutline,
  mdiReplay,
  mdiSwapHorizontal,
} from '@mdi/js';
import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Icon } from '#core/ui/icon.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import type { TimelineEvent, TimelineKind } from '../../../data/timeline/timeline-event.ts';
import { offline } from '../texts.ts';
import { eventWords } from './event-words.ts';
import { onDevice } from './texts.ts';

export const timelineIcons: Record<TimelineKind, string> = {
  status: mdiSwapHorizontal,
  edit: mdiPencilOutline,
  quote: mdiFileDocumentEditOutline,
  contact: mdiPhoneOutline,
  payment: mdiCashMultiple,
  print: mdiPrinterOutline,
  note: mdiNoteTextOutline,
  cycle: mdiReplay,
};

/** What happened to a repair, when, and by whom. */
export function EventRow({ event }: { event: TimelineEvent }) {
  const t = useText();
  const format = useFormats();
  const { kind, at, userName, deviceName, isOffline, isWaiting } = event;
  const { title, detail } = eventWords(t, event);
  // The amount is tested by type and not by truthiness, so a deleted amount of 0 is still shown.
  const { deleted_amount: deleted } = event.data;
  // A fact that does not apply stays in the list as a falsy entry. `isOffline` and `isWaiting`
  // share one mark here, but only `isWaiting` also changes the icon.
  const facts = [
    typeof deleted === 'number' && format.money(deleted),
    format.dateTime(at),
    userName,
    deviceName && t(onDevice, { device: inOwnDirection(deviceName) }),
    (isOffline || isWaiting) && t(offline),
  ];
  return (
    <SectionRow
      start={<Icon path={isWaiting ? mdiCloudUploadOutline : timelineIcons[kind]} />}
      label={title}
      detail={[detail && inOwnDirection(detail), joinFacts(facts)].filter(Boolean).join('\n')}
    />
  );
}
