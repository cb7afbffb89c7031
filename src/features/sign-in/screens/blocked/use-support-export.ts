/*
 * Builds an archive of this device's data, wraps it in a file with a time stamp in its name and
 * hands it over for delivery. The hook returns the action itself plus isDone, from which the wipe
 * view works out what would still be lost.
 */
import { useState } from 'react';
import { buildSupportArchive } from '#core/backup/support/support-archive.ts';
import { deliverFileProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { deviceClockProvider } from '#core/time/clock.ts';
import { fileStamp } from '#core/time/file-stamp.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { exported, exportFailed } from './texts.ts';

/** Saves this device's data as a file that support can restore. `isDone` is true once the user has the file. */
export function useSupportExport() {
  const t = useText();
  const container = useContainer();
  // Belongs to the mounted component, so it starts at false again when the view is opened anew.
  const [isDone, setDone] = useState(false);
  const action = useAction(
    async () => {
      const content = await buildSupportArchive(container);
      const name = `tolvan-ix-support-${fileStamp(container.read(deviceClockProvider)())}.tvxexport`;
      const file = new File([content], name, { type: 'application/octet-stream' });
      // If the file was not delivered, isDone stays as it was and no success is announced.
      if (!(await container.read(deliverFileProvider)(file))) return;
      setDone(true);
      showSnack(container, t(exported));
    },
    undefined,
    { failed: exportFailed },
  );
  return { ...action, isDone };
}
