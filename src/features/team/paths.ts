/*
 * Gives the paths that the team's screens navigate to.
 */
import { url } from '#core/api/url.ts';

export const teamPath = '/users';
export const rolesPath = '/users/roles';
export const memberPath = (id: string) => url`/users/${id}`;
