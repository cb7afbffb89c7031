import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError } from '#core/api/api-error.ts';
import type { ApiRequest } from '#core/api/api-request.ts';
import { isJsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { objectOf, textOf, timeOf, wholeOf } from '#core/data/json-values.ts';
import type { Language } from '#core/l10n/text.ts';
import { service } from '#core/providers/index.ts';
import { type Clock, deviceClockProvider } from '#core/time/clock.ts';
import { type DeviceDescriptor, deviceDescriptorProvider } from './device-descriptor.ts';
import { type LoginResponse, readLoginResponse } from './login-response.ts';
import type { AuthSession } from './session.ts';
import { readSession } from './session-json.ts';
import { TooManyCodes } from './sign-in-error.ts';

/** What a code sent by SMS proves the phone number for. */
type OtpPurpose = 'signup' | 'login' | 'password_reset' | 'phone_change';

/** A code has been sent to this phone. */
export interface OtpChallenge {
  readonly phone: string;
  readonly purpose: OtpPurpose;
  /** When another code can be requested. */
  readonly resendAt: number;
  readonly length: number;
}

export interface Registration {
  /** The phone number: proved by a code, or only typed. */
  readonly owner: { readonly otp_ticket: string } | { readonly phone: string };
  readonly name: string;
  readonly shopName: string;
  readonly password?: string | undefined;
  readonly pin?: string | undefined;
  readonly locale: Language;
}

type PasswordResetChannel = 'sms' | 'email';

/** The present password or PIN, required to change an account. */
export interface OwnSecret {
  readonly current_password?: string | undefined;
  readonly current_pin?: string | undefined;
}

const country = 'DZ';

/** For calls that use up a code, a ticket or the old password, which the server would not accept a second time. */
export const usesUp = { untilAnswered: true };

/** For a member who waits to be let in and does not depend on the server. */
const impatient = { once: true, timeout: 10_000 };

export type AuthApi = ReturnType<typeof createAuthApi>;

/** The server's calls for signing in and out: `container.read(authApiProvider).loginWithPassword(phone, password)`. */
export const authApiProvider = service('authApi', (ref) =>
  createAuthApi(
    ref.watch(apiClientProvider),
    ref.read(deviceDescriptorProvider),
    ref.read(deviceClockProvider),
  ),
);

/** Phone numbers are sent in international form. Callers handle the failures. */
function createAuthApi(client: ApiClient, describe: () => Promise<DeviceDescriptor>, now: Clock) {
  const post = (step: string, body: object, options: Partial<ApiRequest> = {}) =>
    client.call({ method: 'POST', path: `/api/v1/auth/${step}`, body, skipAuth: true, ...options });

  async function signIn(step: string, body: object, options?: Partial<ApiRequest>): Promise<LoginResponse> {
    return readLoginResponse(await post(step, { ...body, device: await describe() }, options));
  }

  return {
    loginWithPassword: (phone: string, password: string, { isNeeded = true } = {}) =>
      signIn('login', { phone, country, password }, isNeeded ? {} : impatient),
    loginWithCode: (otpTicket: string) => signIn('login/otp', { otp_ticket: otpTicket }, usesUp),
    selectShop: (ticket: string, shopId: string) =>
      signIn('select-tenant', { selection_ticket: ticket, tenant_id: shopId }),
    resetPassword: (otpTicket: string, password: string) =>
      signIn('password/reset', { otp_ticket: otpTicket, password }, usesUp),

    /** Takes a code from the authenticator app, or one of the recovery codes. */
    completeSecondFactor(challengeToken: string, typed: string) {
      const code = typed.trim();
      const isRecovery = /^[a-z\d]{5}-?[a-z\d]{5}$/i.test(code);
      const proof = isRecovery ? { recovery_code: code } : { code };
      return signIn('2fa/challenge', { challenge_token: challengeToken, ...proof }, usesUp);
    },

    /** A repeated registration with the same id creates one account. */
    register: ({ owner, shopName, ...registration }: Registration, id: string) =>
      signIn(
        'register',
        { ...owner, ...registration, shop_name: shopName, country, accept_terms: true },
        { id },
      ),

    async requestCode(phone: string, purpose: OtpPurpose): Promise<OtpChallenge> {
      const value = await post('otp/request', { phone, country, purpose, channel: 'sms' }).catch(
        codeOnItsWay,
      );
      const answer = objectOf(value);
      const { resend_in: rest } = answer;
      return {
        phone: textOf(answer.phone) ?? phone,
        purpose,
        resendAt:
          typeof rest === 'number'
            ? now() + rest * 1000
            : (timeOf(answer.resend_available_at) ?? now() + 60_000),
        length: wholeOf(answer.length) ?? 6,
      };
    },

    /** Returns a ticket that stands for the verified phone number. */
    async verifyCode({ phone, purpose }: OtpChallenge, code: string): Promise<string> {
      const answer = await post('otp/verify', { phone, country, purpose, code }, usesUp);
      return required(asObject(answer), 'otp_ticket', 'text');
    },

    /** SMS, and what else the server offers. */
    async passwordResetChannels(): Promise<ReadonlySet<PasswordResetChannel>> {
      const request = { path: '/api/v1/auth/password/channels', skipAuth: true };
      const answer = await client.call(request).catch(ignoreRefusal);
      const channels = isJsonObject(answer) && Array.isArray(answer.channels) ? answer.channels : [];
      return new Set(channels.includes('email') ? ['sms', 'email'] : ['sms']);
    },

    /** The answer does not reveal whether the account exists. */
    async requestPasswordResetLink(to: { phone: string } | { email: string }): Promise<void> {
      await post('password/email', 'phone' in to ? { ...to, country } : to);
    },

    /** Signs another member in on a shared device, in place of the present one. */
    async switchUser(userId: string, pin: string, { isNeeded = true } = {}): Promise<AuthSession> {
      const options = { ...(isNeeded ? { once: true } : impatient), skipAuth: false };
      const answer = await post('switch', { user_id: userId, pin }, options);
      return readSession(answer, 'expires_at');
    },

    /** Tells the server. The device signs out even if it cannot be reached. */
    async logout(): Promise<void> {
      await post('logout', {}, { skipAuth: false, once: true, timeout: 3000 }).catch(ignoreRefusal);
    },

    /** Returns the new version number of the member's credentials, if the server names one. */
    async changePassword(password: string, secret: OwnSecret): Promise<number | undefined> {
      const body = { password, ...secret };
      return credentialsVersionIn(
        await client.call({ method: 'PUT', path: '/api/v1/me/password', body, ...usesUp }),
      );
    },
  };
}

export function credentialsVersionIn(answer: unknown): number | undefined {
  return wholeOf(objectOf(answer).credentials_version);
}

/**
 * A code that was requested too soon after the last one: that one is still valid, and the page to enter it may have been
 * closed.
 */
function codeOnItsWay(error: unknown): { resend_in: number } {
  if (!(error instanceof ApiError && error.kind === 'rateLimited')) throw error;
  const { code, retryAfter } = error;
  if (code !== 'otp_resend_too_soon' || retryAfter === undefined) throw new TooManyCodes(retryAfter);
  return { resend_in: retryAfter / 1000 };
}

function ignoreRefusal(error: unknown): void {
  if (!(error instanceof ApiError)) throw error;
}
