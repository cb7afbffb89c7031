/*
 * Takes the serial number by typing, by scanner or by camera, and warns when it looks mistyped or
 * when the shop already knows the device. The form holds what is being typed, while a separate
 * state holds the number that was last completed. Only the completed number is looked up, and the
 * warnings inform without changing the form.
 */
import { mdiQrcodeScan } from '@mdi/js';
import { useRef, useState } from 'react';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { Appearing } from '#core/ui/feedback/appearing.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { CodeField } from '#core/ui/fields/code-field.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { scanWithCamera } from '#core/ui/scan/scan-with-camera.tsx';
import { useScanner } from '#core/ui/scan/use-scanner.ts';
import { isMistypedImei } from '#features/cases/data/index.ts';
import { imeiFindingsProvider } from '../../data/buying/imei-findings.ts';
import { serial } from '../../texts.ts';
import * as texts from './texts.ts';
import type { TypedPurchase } from './typed-purchase.ts';

/** The IMEI or serial number, with a warning if the shop already knows the device. */
export function ImeiField({ form }: { form: FormOf<TypedPurchase> }) {
  const t = useText();
  const container = useContainer();
  // Lets the scanner callback find out whether this field is on screen at the moment of the scan.
  const frame = useRef<HTMLDivElement>(null);
  const { serialImei } = form.values;
  // Follows the field on blur or after a scan, not on each keystroke, so a half-typed number is
  // neither looked up nor called mistyped. It starts with the form's value, so warnings are back
  // when the field is mounted again.
  const [entered, setEntered] = useState(serialImei);

  // Sets both values, because a scan does not make the field lose focus and the lookup would
  // otherwise not start.
  function take(code: string) {
    form.change({ serialImei: code });
    setEntered(code);
  }
  useScanner((code) => {
    // On a phone, the device is a step of its own. Scans made on another step are not an IMEI.
    if (frame.current?.checkVisibility()) take(code);
  });
  // The camera may come back without a code. The field then keeps what it had.
  async function scan() {
    const code = await scanWithCamera(container);
    if (code?.trim()) take(code.trim());
  }

  return (
    <div ref={frame}>
      <CodeField
        {...form.field('serialImei')}
        label={t(serial)}
        helper={t(texts.dial, texts.imeiCode)}
        required
        onBlur={() => serialImei.trim() && setEntered(serialImei)}
        end={
          <IconButton
            label={t(texts.scanImei)}
            icon={mdiQrcodeScan}
            onPress={scan}
            testId="used-device-imei-scan"
          />
        }
        testId="used-device-imei"
      />
      <ImeiWarnings imei={entered} />
    </div>
  );
}

/**
 * The three checks are independent, so several banners can show at once.
 */
function ImeiWarnings({ imei }: { imei: string }) {
  const t = useText();
  const format = useFormats();
  const { lastPurchase, openRepair } = useWatch(imeiFindingsProvider(imei));
  const before = lastPurchase && {
    reference: isolate(lastPurchase.reference),
    date: format.date(lastPurchase.purchasedAt),
  };
  const testId = 'used-device-imei-warning';
  return (
    <Appearing>
      {isMistypedImei(imei) && <Banner tone="warning" message={t(texts.mistypedImei)} testId={testId} />}
      {before && <Banner tone="warning" message={t(texts.boughtBefore, before)} testId={testId} />}
      {openRepair && (
        <Banner
          tone="danger"
          message={t(texts.inRepair, { reference: isolate(openRepair) })}
          testId={testId}
        />
      )}
    </Appearing>
  );
}
