import { asObject, required } from '#core/data/json-fields.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import type { AuthSession } from './session.ts';
import { readSession } from './session-json.ts';

interface ShopOption {
  readonly id: string;
  readonly name: string;
  /** The member's role in that shop, in words. */
  readonly role?: string | undefined;
}

/** The member works in several shops, and has to choose one. */
export interface ShopChoice {
  readonly ticket: string;
  readonly shops: readonly ShopOption[];
}

/** The answer to every way of signing in: a session, or what the server still needs to know. */
export type LoginResponse =
  | { readonly next: 'open'; readonly session: AuthSession }
  | { readonly next: 'chooseShop'; readonly choice: ShopChoice }
  | { readonly next: 'secondFactor'; readonly challengeToken: string };

/** Throws when a required part of the answer is missing. */
export function readLoginResponse(value: unknown): LoginResponse {
  const answer = objectOf(value);
  if (answer.requires_tenant_selection === true) {
    const shops = Array.isArray(answer.tenants) ? answer.tenants.map(readShop) : [];
    return { next: 'chooseShop', choice: { ticket: required(answer, 'selection_ticket', 'text'), shops } };
  }
  if (answer.two_factor_required === true) {
    return { next: 'secondFactor', challengeToken: textOf(answer.challenge_token) ?? '' };
  }
  return { next: 'open', session: readSession(answer, 'expires_at') };
}

function readShop(value: unknown): ShopOption {
  const shop = asObject(value);
  return {
    id: required(shop, 'tenant_id', 'text'),
    name: textOf(shop.tenant_name) ?? '',
    role: textOf(shop.role),
  };
}
