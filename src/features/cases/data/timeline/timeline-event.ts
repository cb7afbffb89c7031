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

/** An event in the history of a repair. It comes from the server or from this device's own rows. */
export interface TimelineEvent {
  readonly id: string;
  readonly kind: TimelineKind;
  readonly at: number;
  readonly userName?: string | undefined;
  readonly deviceName?: string | undefined;
  /** It was recorded on a device without a connection. */
  readonly isOffline: boolean;
  /** It is not with the server yet. */
  readonly isWaiting: boolean;
  /** Details that depend on the kind of event: `{ from, to, note }` for a change of status. */
  readonly data: JsonObject;
}

/** Reads an event from the server's answer. Undefined if it is not valid. */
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
