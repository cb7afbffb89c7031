import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { asObject, InvalidAnswerError, optional, required } from '#core/data/json-fields.ts';
import { textOf } from '#core/data/json-values.ts';

/** A message from the shop's server to one member. */
export interface Notification {
  readonly id: string;
  /** One of `staffEvents`, or one from a later version. */
  readonly category: string;
  readonly title: string;
  readonly body: string;
  readonly link: NotificationLink | undefined;
  readonly readAt: number | undefined;
  readonly createdAt: number;
}

/** The record that a notification is about. */
export interface NotificationLink {
  readonly type: string;
  readonly id: string | undefined;
  readonly caseId: string | undefined;
}

export function readNotification(value: unknown): Notification {
  const answer = asObject(value);
  return {
    id: required(answer, 'id', 'text'),
    category: required(answer, 'category', 'text'),
    title: optional(answer, 'title', 'text') ?? '',
    body: optional(answer, 'body', 'text') ?? '',
    link: readLink(answer.link),
    readAt: typeof answer.read_at === 'string' ? instantIn(answer, 'read_at') : undefined,
    createdAt: instantIn(answer, 'created_at'),
  };
}

/** Undefined if this version knows no page for it. */
export function readLink(value: unknown): NotificationLink | undefined {
  if (!isJsonObject(value) || typeof value.type !== 'string') return undefined;
  return { type: value.type, id: textOf(value.id), caseId: textOf(value.case_id) };
}

function instantIn(answer: JsonObject, field: string): number {
  const instant = Date.parse(required(answer, field, 'text'));
  if (Number.isNaN(instant)) throw new InvalidAnswerError(`${field}: expected a time`);
  return instant;
}
