import { appLoggerProvider } from '#core/log/app-logger.ts';
import { type Ref, state } from '#core/providers/index.ts';

/** Whether the shop's server still serves this version of the app. */
export interface AppUpdate {
  readonly kind: 'none' | 'recommended' | 'required';
  /** The lowest version that the server still serves. */
  readonly minVersion?: string | undefined;
  readonly downloadUrl?: string | undefined;
}

/** What the server has said last. */
export const appUpdateProvider = state<AppUpdate>('appUpdate', () => ({ kind: 'none' }));

/** The server refuses this version. The first answer's details about the new version are kept. */
export function requireUpdate(
  ref: Pick<Ref, 'read' | 'set'>,
  { minVersion, downloadUrl }: Omit<AppUpdate, 'kind'>,
): void {
  const known = ref.read(appUpdateProvider);
  if (known.kind !== 'required') {
    const context = { min_version: minVersion ?? null };
    ref.read(appLoggerProvider).warning('app.update_required', context);
  }
  ref.set(appUpdateProvider, {
    kind: 'required',
    minVersion: known.minVersion ?? minVersion,
    downloadUrl: known.downloadUrl ?? downloadUrl,
  });
}

/** The server serves this version again, as if it had never refused it. */
export function acceptVersion(ref: Pick<Ref, 'read' | 'set'>): void {
  if (ref.read(appUpdateProvider).kind === 'required') ref.set(appUpdateProvider, { kind: 'none' });
}

/** The server knows a newer version, but still accepts this one. */
export function recommendUpdate(ref: Pick<Ref, 'read' | 'set'>): void {
  if (ref.read(appUpdateProvider).kind !== 'none') return;
  ref.read(appLoggerProvider).info('app.update_recommended');
  ref.set(appUpdateProvider, { kind: 'recommended' });
}
