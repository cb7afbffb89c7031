import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { unhurried } from '#core/api/api-request.ts';
import { done, recordIn } from '#core/api/own-answer.ts';
import { url } from '#core/api/url.ts';
import { type SecretType, secretTypes } from '#core/codes/devices.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { service } from '#core/providers/index.ts';
import { setting } from '#core/shop/tenant-settings.ts';

/** Whether members type their own PIN or password before the app shows them a code. */
export const pinBeforeSecretsSetting = setting('security.secret_reveal_requires_pin', true);

/** The code, PIN or pattern that unlocks a customer's device. */
export interface ItemSecret {
  readonly type: SecretType;
  readonly value: LockSecretValue;
}

/** The unlock codes of a repair's devices. The server keeps them encrypted, and notes who looks at them. */
export interface ItemSecretApi {
  save(caseId: string, caseItemId: string, secret: ItemSecret): Promise<void>;
  reveal(caseId: string, caseItemId: string): Promise<ItemSecret>;
}

export const itemSecretApiProvider = service('itemSecretApi', (ref) =>
  createItemSecretApi(ref.watch(apiClientProvider)),
);

const pathOf = (caseId: string, caseItemId: string) =>
  url`/api/v1/cases/${caseId}/items/${caseItemId}/secret`;

/** The request that stores a code, in place of the one that the server may have. */
export function storingSecret(caseId: string, caseItemId: string, { type, value }: ItemSecret) {
  const body = { type, value: value.reveal() };
  return { method: 'PUT', path: pathOf(caseId, caseItemId), body, read: done } as const;
}

function createItemSecretApi(client: ApiClient): ItemSecretApi {
  return {
    async save(caseId, caseItemId, secret) {
      await client.call({ ...storingSecret(caseId, caseItemId, secret), ...unhurried });
    },
    reveal: (caseId, caseItemId) => client.call({ path: pathOf(caseId, caseItemId), read: readSecret }),
  };
}

function readSecret(value: unknown): ItemSecret {
  const secret = recordIn(value);
  return {
    type: secretTypes.read(optional(secret, 'type', 'text')),
    value: new LockSecretValue(required(secret, 'value', 'text')),
  };
}
