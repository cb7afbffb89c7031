/*
 * Puts the hosts for dialogs, messages and the guided tour side by side. Only the modal host has a
 * boundary here: if it throws, a FailedDialog takes its place, and closing that calls `retry`. The
 * other two hosts stand outside the boundary, so they stay mounted meanwhile, and an error of
 * their own passes on to whatever boundary is further up.
 */
import { SnackHost } from '#core/ui/feedback/snack-host.tsx';
import { useFieldInSight } from '#core/ui/fields/use-field-in-sight.ts';
import { ModalHost } from '#core/ui/modal/modal-host.tsx';
import { ErrorBoundary } from './error-boundary.tsx';
import { FailedDialog } from './failed-dialog.tsx';
import { TourHost } from './tour-host.tsx';

/** Everything that appears above the pages: dialogs, menus, tooltips and messages. */
export function Popups() {
  useFieldInSight();
  return (
    <>
      <ErrorBoundary instead={(error, retry) => <FailedDialog error={error} onClosed={retry} />}>
        <ModalHost />
      </ErrorBoundary>
      <SnackHost />
      <TourHost />
    </>
  );
}
