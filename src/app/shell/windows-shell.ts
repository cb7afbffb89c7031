import { platformProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';

/** On Windows the app draws its own window frame, whose title bar takes the search field. */
export const windowsShellProvider = service(
  'windowsShell',
  (ref) => ref.watch(platformProvider) === 'windows',
);
