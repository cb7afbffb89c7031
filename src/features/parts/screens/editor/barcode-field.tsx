import { mdiBarcode, mdiBarcodeScan } from '@mdi/js';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { CodeField } from '#core/ui/fields/code-field.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { scanWithCamera } from '#core/ui/scan/scan-with-camera.tsx';
import { useScanner } from '#core/ui/scan/use-scanner.ts';
import { partApiProvider } from '../../data/catalogue/part-api.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { partFields } from '../../texts.ts';
import { generate, scanBarcode } from './texts.ts';
import type { TypedPart } from './typed-part.ts';

interface BarcodeFieldProps {
  form: FormOf<TypedPart>;
  /** The stored part. A new one has to be saved before the server can make a barcode for it. */
  stored: PartSummary | undefined;
}

/** A part's barcode: typed, scanned, or made by the server for labels of the shop. */
export function BarcodeField({ form, stored }: BarcodeFieldProps) {
  const t = useText();
  const container = useContainer();
  const take = (barcode: string | undefined) => barcode?.trim() && form.change({ barcode: barcode.trim() });
  // Many scan a new part before they choose a field. Once there is a barcode, it only changes if somebody goes to its field.
  useScanner(form.values.barcode ? undefined : take);
  const making = useAction((id: string) => container.read(partApiProvider).makeBarcode(id), take);
  const mayMake = stored && !stored.barcode && !form.values.barcode;
  return (
    <CodeField
      {...form.field('barcode')}
      label={t(partFields.barcode)}
      icon={mdiBarcode}
      maxLength={textLimits.part.barcode}
      end={
        <>
          {mayMake && (
            <IntentButton
              label={t(generate)}
              variant="transparent"
              size="m"
              loading={making.busy}
              onPress={() => making.run(stored.id)}
              testId="part-form-barcode-generate"
            />
          )}
          <IconButton
            label={t(scanBarcode)}
            icon={mdiBarcodeScan}
            onPress={async () => take(await scanWithCamera(container))}
            testId="part-form-barcode-scan"
          />
        </>
      }
      testId="part-form-barcode"
    />
  );
}
