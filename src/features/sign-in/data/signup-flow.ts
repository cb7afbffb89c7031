import type { OtpChallenge } from '#core/auth/auth-api.ts';
import { state } from '#core/providers/index.ts';

/** What a new owner has told so far, from one page of signing up to the next. */
export interface SignupFlow {
  /** In international form. */
  readonly phone?: string;
  readonly challenge?: OtpChallenge;
  /** Proves the phone number. */
  readonly ticket?: string;
}

export const signupFlowProvider = state<SignupFlow>('signupFlow', () => ({}));

/** Whether a new owner proves their phone number with a code. */
export const signupNeedsCodeProvider = state('signupNeedsCode', () => true);
