/*
 * Opens the reset dialog from a gallery with sample counts. The answer of the dialog is ignored,
 * so confirming here erases nothing.
 */
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { ResetDialog } from './reset-dialog.tsx';

export function ResetGallery() {
  const container = useContainer();
  // The two samples cover both looks of the loss line: 0 shows it plain, 3 shows it styled as a
  // loss.
  return (
    <Sample name="what would be lost">
      {[0, 3].map((lost) => (
        <IntentButton
          key={lost}
          label={String(lost)}
          testId={`lost-${lost}`}
          variant="outline"
          onPress={() => showModal(container, <ResetDialog lost={lost} />, { size: 's' })}
        />
      ))}
    </Sample>
  );
}
