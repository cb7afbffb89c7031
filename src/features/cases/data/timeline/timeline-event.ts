import { type CodeOf, codes } from '#core/data/codes.ts';
import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { text } from '#core/l10n/text.ts';

/** What can happen to a repair, as the server names it. */
export const timelineKinds = codes({
  status: text('Statuts', 'Status', 'الحالات'),
  edit: text('Modifications', 'Edits', 'التعديلات'),
  quote: text('Devis', 'Quotes', 'عروض الأسعار'),
  contact: text('Contacts', 'Contacts', 'الاتصالات'),
  payment: text('Paiements', 'Payments', 'الدفعات'),
  print: text('Impressions', 'Prints', 'الطباعة'),
  note: text('Notes', 'Notes', 'الملاحظات'),
  cycle: text('Cycles', 'Cycles', 'الدورات'),
});

export type TimelineKind = CodeOf<typeof timelineKinds>;

/** Something that happened to a repair, whether the server tells it or this device. */
export interface TimelineEvent {
  readonly id: string;
  readonly kind: TimelineKind;
  readonly at: number;
  readonly userName?: string | undefined;
  readonly deviceName?: string | undefined;
  /** It was recorded without the server. */
  readonly isOffline: boolean;
  /** The server does not know of it yet. */
  readonly isWaiting: boolean;
  /** What else is known of it, by its kind: `{ from, to, note }` of a move. */
  readonly data: JsonObject;
}

/** An event of the server's answer; nothing for one that cannot be read. */
export function readTimelineEvent(value: unknown): TimelineEvent | undefined {
  if (!isJsonObject(value)) return undefined;
  const { id, type, at, user, device, offline, data } = value;
  const time = Date.parse(String(at));
  if (typeof id !== 'string' || !timelineKinds.has(type) || Number.isNaN(time)) return undefined;
  return {
    id,
    kind: type,
    at: time,
    userName: textOf(objectOf(user).name),
    deviceName: textOf(objectOf(device).name),
    isOffline: offline === true,
    isWaiting: false,
    data: objectOf(data),
  };
}
