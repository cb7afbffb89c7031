import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { done, recordIn } from '#core/api/own-answer.ts';
import { credentialsVersionIn, type OwnSecret, usesUp } from '#core/auth/auth-api.ts';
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
    profile: (): Promise<Profile> =>
      client.call({ path: '/api/v1/me', read: (answer) => readProfile(asObject(answer).user) }),
    update: (changes: ProfileChanges): Promise<Profile> =>
      client.call({
        method: 'PATCH',
        path: '/api/v1/me',
        body: changes,
        read: (answer) => readProfile(recordIn(answer)),
      }),
    /** `otpTicket` proves the new phone number. */
    async changePhone(otpTicket: string, secret: OwnSecret): Promise<void> {
      const body = { otp_ticket: otpTicket, ...secret };
      await client.call({ method: 'POST', path: '/api/v1/me/phone', body, ...usesUp, read: done });
    },
    /** Returns the new version of the member's credentials, if the server sends it. */
    setPin(pin: string, currentPassword: string): Promise<number | undefined> {
      const body = { pin, current_password: currentPassword };
      const request = { method: 'PUT', path: '/api/v1/me/pin', body, ...usesUp } as const;
      return client.call({ ...request, read: credentialsVersionIn });
    },
    /** Deletes the member's account, or the shop with everybody's access to it. */
    async requestDeletion(scope: 'account' | 'shop', secret: OwnSecret): Promise<void> {
      const body = { scope, ...secret };
      await client.call({ method: 'POST', path: '/api/v1/me/deletion', body, read: done });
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
