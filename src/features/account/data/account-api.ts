import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { credentialsVersionIn, type OwnSecret, usesUp } from '#core/auth/auth-api.ts';
import { isJsonObject } from '#core/data/json.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import type { Language } from '#core/l10n/text.ts';
import { service } from '#core/providers/index.ts';

/** What the server knows about the signed-in member that is not in the session. */
export interface Profile {
  readonly name: string;
  readonly email: string;
  readonly isEmailVerified: boolean;
}

interface ProfileChanges extends OwnSecret {
  readonly name?: string;
  /** Null removes the address. Any change requires the member's password or PIN. */
  readonly email?: string | null;
  readonly locale?: Language;
}

/** Calls the server for the member's own account: `container.read(accountApiProvider).setPin(pin, password)`. */
export const accountApiProvider = service('accountApi', (ref) =>
  createAccountApi(ref.watch(apiClientProvider)),
);

function createAccountApi(client: ApiClient) {
  return {
    async profile(): Promise<Profile> {
      return readProfile(asObject(await client.call({ path: '/api/v1/me' })).user);
    },
    async update(changes: ProfileChanges): Promise<Profile> {
      const answer = asObject(await client.call({ method: 'PATCH', path: '/api/v1/me', body: changes }));
      return readProfile(isJsonObject(answer.data) ? answer.data : answer);
    },
    /** `otpTicket` proves the new phone number. */
    async changePhone(otpTicket: string, secret: OwnSecret): Promise<void> {
      const body = { otp_ticket: otpTicket, ...secret };
      await client.call({ method: 'POST', path: '/api/v1/me/phone', body, ...usesUp });
    },
    /** Returns the new version of the member's credentials, if the server sends it. */
    async setPin(pin: string, currentPassword: string): Promise<number | undefined> {
      const body = { pin, current_password: currentPassword };
      return credentialsVersionIn(
        await client.call({ method: 'PUT', path: '/api/v1/me/pin', body, ...usesUp }),
      );
    },
    /** Deletes the member's account, or the shop with everybody's access to it. */
    async requestDeletion(scope: 'account' | 'shop', secret: OwnSecret): Promise<void> {
      await client.call({ method: 'POST', path: '/api/v1/me/deletion', body: { scope, ...secret } });
    },
  };
}

function readProfile(value: unknown): Profile {
  const profile = asObject(value);
  required(profile, 'id', 'text');
  return {
    name: optional(profile, 'name', 'text') ?? '',
    email: optional(profile, 'email', 'text') ?? '',
    isEmailVerified: (profile.email_verified_at ?? undefined) !== undefined,
  };
}
