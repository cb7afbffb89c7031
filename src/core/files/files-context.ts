/*
 * Bundles the services that the file functions share into one object, which they take as their
 * first parameter. A function can ask for just a part of it with Pick, so a test need only supply
 * that part.
 */
import { type SyncSession, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database } from '#core/db/database.ts';
import { deviceIdProvider } from '#core/device/device-id.ts';
import { service } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { type AttachmentApi, attachmentApiProvider } from './attachment-api.ts';
import { type AttachmentVault, attachmentVaultProvider } from './attachment-vault.ts';
import { type RenderImage, renderImageProvider } from './images/render-image.ts';

/** What storing, sending and fetching files needs. */
export interface FilesContext {
  readonly database: Database;
  readonly vault: AttachmentVault;
  readonly api: AttachmentApi;
  readonly render: RenderImage;
  /**
   * Undefined when there is no session; keepFile then throws before it seals anything.
   */
  readonly session: () => SyncSession | undefined;
  readonly deviceId: () => Promise<string>;
  readonly now: () => number;
}

export const filesContextProvider = service(
  'filesContext',
  (ref): FilesContext => ({
    database: ref.watch(appDatabaseProvider),
    vault: ref.watch(attachmentVaultProvider),
    api: ref.watch(attachmentApiProvider),
    render: ref.watch(renderImageProvider),
    // Read anew at each call, so a context that is kept for long still gives the current session.
    session: () => ref.read(syncSessionProvider),
    deviceId: ref.read(deviceIdProvider),
    now: ref.read(deviceClockProvider),
  }),
);
