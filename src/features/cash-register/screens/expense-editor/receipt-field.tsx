/*
 * Lets the user photograph a receipt, see the result and remove it again. The field keeps no state
 * of its own: the form owns the picked file, and `value` alone decides whether the camera button
 * or the preview is shown.
 */
import { mdiCamera, mdiDeleteOutline, mdiReceiptTextOutline } from '@mdi/js';
import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { Picture } from '#core/files/pictures/picture.tsx';
import { takePhoto } from '#core/files/pictures/take-photo.tsx';
import { Thumbnail } from '#core/files/pictures/thumbnail.tsx';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { photo, photographReceipt, removePhoto } from './texts.ts';

/**
 * Calling `onChange` with undefined removes the photo.
 */
interface ReceiptFieldProps {
  value: PickedFile | undefined;
  onChange: (photo: PickedFile | undefined) => void;
}

export function ReceiptField({ value, onChange }: ReceiptFieldProps) {
  const t = useText();
  const container = useContainer();
  if (!value) {
    return (
      <Row>
        <IntentButton
          label={t(photographReceipt)}
          icon={mdiCamera}
          intent="neutral"
          variant="outline"
          onPress={async () => {
            // `takePhoto` may end without a picture. The form is then left as it was, and the
            // button stays.
            const taken = await takePhoto(container);
            if (taken) onChange(taken);
          }}
          testId="expense-receipt-add"
        />
      </Row>
    );
  }
  // The preview is drawn from the bytes in memory, so it does not depend on the photo having been
  // stored. That happens only when the form is saved.
  return (
    <Row>
      <Thumbnail size={64} icon={mdiReceiptTextOutline} testId="expense-receipt-preview">
        <Picture source={value.bytes} label={t(photo)} cropped />
      </Thumbnail>
      <IntentButton
        label={t(removePhoto)}
        icon={mdiDeleteOutline}
        intent="neutral"
        variant="transparent"
        onPress={() => onChange(undefined)}
        testId="expense-receipt-remove"
      />
    </Row>
  );
}
