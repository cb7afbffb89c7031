import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { asObject, InvalidAnswerError, required } from '#core/data/json-fields.ts';
import { objectsOf } from '#core/data/json-values.ts';
import { bytesOf } from './answer-parts.ts';
import { type ApiError, errorOfAnswer, notFromServer } from './api-error.ts';
import type { ApiRequest } from './api-request.ts';

// Whatever stands between this device and the shop's server may answer in its place, with any status: the sign-in page of a
// Wi-Fi, a gateway, a proxy. Only the server's own word counts. Everything else is as if no answer had come.

/**
 * What the server answered, as the request reads it. Throws if it cannot have been the server. `isNamed`: the answer says to
 * which request it belongs, unless this server never does.
 */
export async function ownAnswer<Answer>(
  request: ApiRequest<Answer>,
  answer: Response,
  { silence, isNamed }: { readonly silence: number; readonly isNamed: boolean },
): Promise<Answer> {
  const text = new TextDecoder().decode(await bytesOf(answer, silence));
  // Only these say by themselves that there is nothing to say.
  if (!text && ![202, 204].includes(answer.status)) throw notFromServer();
  try {
    return answerTo(request, text ? JSON.parse(text) : undefined, isNamed);
  } catch (error) {
    if (error instanceof SyntaxError || error instanceof InvalidAnswerError) throw notFromServer();
    throw error;
  }
}

/** Whether somebody has kept it of an earlier request. The server may name the one that it answers. */
export function isOld(answer: Response, request: Headers): boolean {
  const id = answer.headers.get('idempotency-key');
  return id !== null && id !== request.get('idempotency-key');
}

/** The server explains each refusal by a code. */
export async function ownRefusal(answer: Response, silence: number): Promise<ApiError> {
  const [bytes, { refusalText }] = await Promise.all([
    bytesOf(answer, silence),
    import('#core/l10n/refusal-texts.ts'),
  ]);
  const text = new TextDecoder().decode(bytes);
  return errorOfAnswer(answer.status, answer.headers, text, refusalText);
}

/** Files are read later. But the server has no web pages among them. */
export function notPage(answer: Response): Response {
  if (answer.headers.get('content-type')?.startsWith('text/html')) throw notFromServer();
  return answer;
}

/** The answer in the form that the request gives it. */
export function answerTo<Answer>(
  { read }: Pick<ApiRequest<Answer>, 'read'>,
  answer: unknown,
  isNamed = true,
): Answer {
  return read ? read(answer, isNamed) : (anything(answer) as Answer);
}

function anything(answer: unknown): unknown {
  const isEmpty = answer !== undefined && Object.keys(Object(answer)).length === 0;
  if (isEmpty) throw new InvalidAnswerError('expected something');
  return answer;
}

/** The object that most answers carry. */
export function dataIn(answer: unknown): JsonObject {
  return anything(required(asObject(answer), 'data', 'object')) as JsonObject;
}

/** The object that was asked for. Some calls answer it as it is, others as `data`. */
export function recordIn(answer: unknown): JsonObject {
  const whole = asObject(answer);
  return isJsonObject(whole.data) ? whole.data : whole;
}

/** The objects of an answer with a list. */
export function listIn(answer: unknown): readonly JsonObject[] {
  return objectsOf(required(asObject(answer), 'data', 'list'));
}

/** For calls after which there is nothing to know but that it is done: `api.call({ method: 'DELETE', path, read: done })`. */
export function done(answer: unknown, isNamed = true): void {
  // Many a program answers like this to anything, so only its name tells that it is the server's.
  if (!isNamed || (answer !== undefined && !(isJsonObject(answer) && 'data' in answer)))
    throw new InvalidAnswerError('expected nothing');
}
