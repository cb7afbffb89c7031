/*
 * Finds what is wrong with a new account, as an object with undefined for each name or password
 * that passes. The PIN problems come from newPinProblems and are merged in only while the PIN is
 * wanted.
 */
import { passwordScore } from '#core/auth/password-score.ts';
import { textLimits } from '#core/data/text-limits.ts';
import type { Text } from '#core/l10n/text.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { newPinProblems } from '../../data/new-pin-problems.ts';
import * as texts from './texts.ts';

export interface NewAccount {
  readonly name: string;
  readonly shop_name: string;
  readonly password: string;
  readonly usePin: boolean;
  readonly pin: string;
  readonly pinConfirmation: string;
}

/** The errors of a new account. `PasswordStrength` explains what is missing in the password. */
export function accountProblems(account: NewAccount, needsPassword: boolean): Problems<NewAccount> {
  const { password, usePin } = account;
  // An optional password may stay empty, but once typed it is scored too: '12345678' is reported
  // even when needsPassword is false.
  const mustBeGood = needsPassword || password !== '';
  return {
    name: nameProblem(account.name),
    shop_name: nameProblem(account.shop_name),
    password: mustBeGood && passwordScore(password) < 2 ? true : undefined,
    ...(usePin && newPinProblems(account)),
  };
}

/**
 * Measures the name without outer spaces, so ' Y ' counts as 1 and gets twoCharacters, while '  '
 * counts as 0 and gets fieldRequired.
 */
function nameProblem(name: string): Text | undefined {
  const { length } = name.trim();
  if (length === 0) return fieldRequired;
  if (length < 2) return texts.twoCharacters;
  return length > textLimits.member.name ? texts.eightyCharacters : undefined;
}
