import { platformProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';

/** Whether the app draws its own title bar, as on Windows. It then contains the search field. */
export const windowsShellProvider = service(
  'windowsShell',
  (ref) => ref.watch(platformProvider) === 'windows',
);
