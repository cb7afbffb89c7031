/*
 * Reads the state of the SMS gateway from the API as a live value for the current shop, and
 * switches the gateway on or off through a server action. The switch writes to the settings
 * endpoint while the state is read from another one, so a change has to be followed by a refresh.
 */
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { done } from '#core/api/own-answer.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import { wholeOf } from '#core/data/json-values.ts';
import { type Container, liveBy } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';

/** The service that sends the shop's SMS, up to a monthly limit. */
export interface SmsGateway {
  readonly isEligible: boolean;
  readonly isOn: boolean;
  readonly used: number;
  /** Undefined if there is no limit. */
  readonly quota: number | undefined;
  readonly remaining: number | undefined;
}

const none: SmsGateway = { isEligible: false, isOn: false, used: 0, quota: 0, remaining: 0 };

/** Only known to the server. */
export const smsGatewayProvider = liveBy('smsGateway', shopIdProvider, none, (ref) =>
  ref.watch(apiClientProvider).call({ path: '/api/v1/messages/gateway-sms', read: readGateway }),
);

function readGateway(value: unknown): SmsGateway {
  const answer = asObject(value);
  // A missing `used` becomes 0, but a missing `quota` stays undefined, because a quota of 0 and no
  // limit are different answers.
  const whole = (field: string) => wholeOf(optional(answer, field, 'number'));
  return {
    isEligible: required(answer, 'eligible', 'flag'),
    isOn: answer.enabled === true,
    used: whole('used') ?? 0,
    quota: whole('quota'),
    remaining: whole('remaining'),
  };
}

export async function switchSmsGateway(container: Container, on: boolean): Promise<void> {
  const body = { 'messages.gateway_sms': on };
  const change = { path: '/api/v1/settings/messages', body, read: done };
  // If the change fails, the error reaches the caller and the refresh below is skipped.
  await container.read(serverActionProvider).change(change);
  container.refresh(smsGatewayProvider);
}
