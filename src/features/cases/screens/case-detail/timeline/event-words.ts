/*
 * Turns the kind and the loose JSON data of a timeline event into a title in the reader's language
 * and a detail text. `eventWords` picks a function from `titles` by the kind, and that function
 * takes the keys it needs from the data. The values are untyped, so they are tested or converted
 * before they enter a sentence.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import { contactChannels, contactOutcomes } from '#core/codes/contacts.ts';
import type { JsonObject } from '#core/data/json.ts';
import { textOf } from '#core/data/json-values.ts';
import { isolate } from '#core/l10n/isolate.ts';
import type { Text, Translate } from '#core/l10n/text.ts';
import { withoutTokens } from '../../../data/notes/mentions.ts';
import type { TimelineEvent, TimelineKind } from '../../../data/timeline/timeline-event.ts';
import * as texts from './texts.ts';

/** The title of an event in the history, and the note that somebody wrote with it. */
export function eventWords(t: Translate, { kind, data }: Pick<TimelineEvent, 'kind' | 'data'>) {
  // A note keeps its text under `body`, the other kinds under `note`. If there is none,
  // `withoutTokens` still gets a string.
  const detail = textOf(kind === 'note' ? data.body : data.note) ?? '';
  return { title: titles[kind](t, data), detail: withoutTokens(detail) };
}

const titles: Record<TimelineKind, (t: Translate, data: JsonObject) => string> = {
  status(t, { from, to }) {
    // Unless both statuses are known, the title falls back to “Created”, so the label lookup below
    // never meets a strange key.
    if (!caseStatuses.has(from) || !caseStatuses.has(to)) return t(texts.created);
    return t(texts.moved, { from: t(caseStatuses.labels[from]), to: t(caseStatuses.labels[to]) });
  },
  edit(t, { technician, removed_device: device }) {
    // The technician wins: data that names both a technician and a removed device tells only of
    // the technician.
    if (typeof technician === 'string') return t(texts.givenTo, { name: isolate(technician) });
    return typeof device === 'string' ? t(texts.deviceRemoved, { device: isolate(device) }) : t(texts.edited);
  },
  quote: (t) => t(texts.quoted),
  contact: (t, { channel, outcome }) =>
    t(texts.contacted, {
      channel: t(contactChannels.labels[contactChannels.read(channel)]),
      outcome: t(contactOutcomes.labels[contactOutcomes.read(outcome)]),
    }),
  // The presence of `deleted_amount` decides, whatever its value: 0 also reads as a deleted
  // payment.
  payment: (t, { number, deleted_amount: deleted }) =>
    t(deleted === undefined ? texts.paid : texts.paymentDeleted, { number: isolate(textOf(number) ?? '') }),
  print(t, { document }) {
    // A code without a name in `documents` is shown as it stands. The wider type of `known` allows
    // the lookup with any string.
    const code = textOf(document) ?? '';
    const known: Readonly<Record<string, Text>> = texts.documents;
    return t(texts.printed, { document: known[code] ? t(known[code]) : code });
  },
  note: (t) => t(texts.noted),
  cycle: (t, { number }) => t(texts.reopened, { number: String(number ?? '') }),
};
