import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError } from '#core/api/api-error.ts';
import { type ApiRequest, unhurried } from '#core/api/api-request.ts';
import { done } from '#core/api/own-answer.ts';
import type { JsonObject } from '#core/data/json.ts';
import { asObject, InvalidAnswerError, required } from '#core/data/json-fields.ts';
import { objectOf, textOf, textsOf, timeOf, wholeOf } from '#core/data/json-values.ts';
import type { Language } from '#core/l10n/text.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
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

interface SwitchOptions {
  readonly isNeeded?: boolean;
  /** Of the device's last session that the server knows, where the present one is none. */
  readonly by?: { readonly accessToken: string; readonly timeout: number };
}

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
  const post = <Answer>(
    step: string,
    body: object,
    read: (answer: unknown) => Answer,
    options: Partial<ApiRequest> = {},
  ) => client.call({ method: 'POST', path: `/api/v1/auth/${step}`, body, skipAuth: true, ...options, read });

  /** `isAsked` knows the session that was asked for from one that a proxy has kept of somebody else. */
  async function signIn(
    step: string,
    body: object,
    options?: Partial<ApiRequest>,
    isAsked: (session: AuthSession) => boolean = () => true,
  ): Promise<LoginResponse> {
    const read = (value: unknown) => {
      const answer = readLoginResponse(value);
      if (answer.next === 'open' && !isAsked(answer.session)) throw new InvalidAnswerError('another session');
      return answer;
    };
    return post(step, { ...body, device: await describe() }, read, options);
  }

  return {
    loginWithPassword: (phone: string, password: string, { isNeeded = true } = {}) =>
      signIn(
        'login',
        { phone, country, password },
        isNeeded ? { ...unhurried, once: true } : impatient,
        ({ user }) => !user.phone || accountPhone(user.phone) === accountPhone(phone),
      ),
    loginWithCode: (otpTicket: string) => signIn('login/otp', { otp_ticket: otpTicket }, usesUp),
    selectShop: (ticket: string, shopId: string) =>
      signIn(
        'select-tenant',
        { selection_ticket: ticket, tenant_id: shopId },
        {},
        ({ tenant }) => tenant.id === shopId,
      ),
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
      const request = { phone, country, purpose, channel: 'sms' };
      const answer = await post('otp/request', request, readChallenge).catch(codeOnItsWay);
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
    verifyCode: ({ phone, purpose }: OtpChallenge, code: string): Promise<string> =>
      post('otp/verify', { phone, country, purpose, code }, readTicket, usesUp),

    /** SMS, and what else the server offers. */
    async passwordResetChannels(): Promise<ReadonlySet<PasswordResetChannel>> {
      const request = { path: '/api/v1/auth/password/channels', skipAuth: true, read: asObject };
      const answer = await client.call(request).catch(ignoreRefusal);
      return new Set(textsOf(answer?.channels).includes('email') ? ['sms', 'email'] : ['sms']);
    },

    /** The answer does not reveal whether the account exists. */
    async requestPasswordResetLink(to: { phone: string } | { email: string }): Promise<void> {
      await post('password/email', 'phone' in to ? { ...to, country } : to, done);
    },

    /** Signs another member in on a shared device, in place of the present one. */
    async switchUser(
      userId: string,
      pin: string,
      { isNeeded = true, by }: SwitchOptions = {},
    ): Promise<AuthSession> {
      const patience = isNeeded ? { once: true } : impatient;
      const options = by
        ? { once: true, timeout: by.timeout, headers: { authorization: `Bearer ${by.accessToken}` } }
        : { ...patience, skipAuth: false };
      return post('switch', { user_id: userId, pin }, (answer) => sessionOf(userId, answer), options);
    },

    /** New tokens for a session that is not the present one. */
    renew: (refreshToken: string, timeout: number) =>
      post('refresh', { refresh_token: refreshToken }, readTokens, { once: true, timeout }),

    /** Tells the server. The device signs out even if it cannot be reached. */
    async logout(): Promise<void> {
      await post('logout', {}, done, { skipAuth: false, once: true, timeout: 3000 }).catch(ignoreRefusal);
    },

    /** Returns the new version number of the member's credentials, if the server names one. */
    changePassword(password: string, secret: OwnSecret): Promise<number | undefined> {
      const body = { password, ...secret };
      return client.call({
        method: 'PUT',
        path: '/api/v1/me/password',
        body,
        ...usesUp,
        read: credentialsVersionIn,
      });
    },
  };
}

export function credentialsVersionIn(answer: unknown, isNamed: boolean): number | undefined {
  const version = wholeOf(objectOf(answer).credentials_version);
  if (version === undefined) done(answer, isNamed);
  return version;
}

/** Each part may be missing, but not all of them. */
function readChallenge(value: unknown): JsonObject {
  const answer = asObject(value);
  const parts = ['phone', 'length', 'resend_in', 'resend_available_at', 'expires_in', 'expires_at'];
  if (!parts.some((part) => part in answer)) throw new InvalidAnswerError('expected a code on its way');
  return answer;
}

function readTokens(value: unknown) {
  const answer = asObject(value);
  return {
    accessToken: required(answer, 'access_token', 'text'),
    refreshToken: required(answer, 'refresh_token', 'text'),
  };
}

const readTicket = (answer: unknown) => required(asObject(answer), 'otp_ticket', 'text');

function sessionOf(userId: string, answer: unknown): AuthSession {
  const session = readSession(answer, 'expires_at');
  if (session.user.id !== userId) throw new InvalidAnswerError('another member');
  return session;
}

/**
 * A code that was requested too soon after the last one: that one is still valid, and the page to enter it may have been
 * closed.
 */
function codeOnItsWay(error: unknown): JsonObject {
  if (!(error instanceof ApiError && error.kind === 'rateLimited')) throw error;
  const { code, retryAfter } = error;
  if (code !== 'otp_resend_too_soon' || retryAfter === undefined) throw new TooManyCodes(retryAfter);
  return { resend_in: retryAfter / 1000 };
}

function ignoreRefusal(error: unknown): undefined {
  if (!(error instanceof ApiError)) throw error;
}
