import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { nothingIfUnknown } from '#core/api/api-error.ts';
import { done, listIn } from '#core/api/own-answer.ts';
import { url } from '#core/api/url.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { newId } from '#core/data/new-id.ts';
import { languageProvider } from '#core/l10n/screen-language.ts';
import { liveBy, service } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { MadeAfterAll } from '#core/sync/made-after-all.ts';
import { type ServerAction, serverActionProvider } from '#core/sync/server-action.ts';
import type { Unanswered } from '#core/sync/unanswered-calls.ts';
import { rolesNeedServer } from '../../texts.ts';
import {
  type PermissionModule,
  type Role,
  type RoleRights,
  readModule,
  readRole,
  roleIn,
  writeRights,
} from './role.ts';

/** The shop's roles, and all permissions. */
export interface RolesCatalogue {
  readonly modules: readonly PermissionModule[];
  readonly roles: readonly Role[];
}

/** Calls the server for the shop's roles: `container.read(rolesApiProvider).save(role, rights)`. */
export const rolesApiProvider = service('rolesApi', (ref) =>
  createRolesApi(ref.watch(apiClientProvider), ref.watch(serverActionProvider)),
);

function createRolesApi(client: ApiClient, server: ServerAction) {
  const offline = rolesNeedServer;
  const listRoles = async () => (await client.call({ path: '/api/v1/roles', read: listIn })).map(readRole);

  /** A role that was created although the answer was lost. */
  async function findMade(lost: readonly Unanswered[]) {
    const names = (await listRoles()).map(({ name }) => name);
    return lost.flatMap(({ id, body }) => {
      const name = textOf(objectOf(body).name) ?? '';
      return names.includes(name) ? { id, told: new MadeAfterAll(name) } : [];
    })[0];
  }

  return {
    async catalogue(): Promise<RolesCatalogue> {
      const [modules, roles] = await Promise.all([
        client.call({ path: '/api/v1/permissions', read: listIn }),
        listRoles(),
      ]);
      return { modules: modules.map(readModule), roles };
    },
    /** Creates a copy of `source`, or a role without rights. */
    create(id: string, name: string, source?: Role): Promise<Role> {
      const path = source ? url`/api/v1/roles/${source.id}/duplicate` : '/api/v1/roles';
      return server.act({ id, path, body: { name: name.trim() }, offline, read: roleIn, findMade });
    },
    /** Saves only the differences from the given role, so that changes by colleagues are kept. */
    async save({ id, rights: seen }: Pick<Role, 'id' | 'rights'>, rights: RoleRights): Promise<void> {
      const body = { ...writeRights(rights), seen: writeRights(seen) };
      await server.change({ path: url`/api/v1/roles/${id}`, body, offline, read: done });
    },
    async reset(roleId: number): Promise<void> {
      await server.act({
        id: newId(),
        path: url`/api/v1/roles/${roleId}/reset`,
        body: {},
        offline,
        read: done,
      });
    },
    /** Deletes a role. Its members get another one. */
    async delete(roleId: number, heirId: number | undefined): Promise<void> {
      const body = heirId === undefined ? {} : { reassign_to: heirId };
      const path = url`/api/v1/roles/${roleId}`;
      await server.change({ method: 'DELETE', path, body, offline, read: done }).catch(nothingIfUnknown);
    },
  };
}

const nothing: RolesCatalogue = { modules: [], roles: [] };

/** Loaded each time the page opens, so that nobody edits an old state. */
export const rolesCatalogueProvider = liveBy('rolesCatalogue', shopIdProvider, nothing, (ref) => {
  // Loaded again in another language, because the server provides the texts.
  ref.watch(languageProvider);
  return ref.watch(rolesApiProvider).catalogue();
});
