import { state } from '#core/providers/index.ts';

/** Whether the shop's server still serves this version of the app. */
export interface AppUpdate {
  readonly kind: 'none' | 'recommended' | 'required';
  readonly minVersion?: string;
  readonly downloadUrl?: string;
}

export const appUpdateProvider = state<AppUpdate>('appUpdate', () => ({ kind: 'none' }));
