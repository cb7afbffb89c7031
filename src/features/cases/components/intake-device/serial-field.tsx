import { mdiQrcodeScan } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { CodeField } from '#core/ui/fields/code-field.tsx';
import { scanWithCamera } from '#core/ui/scan/scan-with-camera.tsx';
import { isMistypedImei } from '../../data/device/imei.ts';
import { mistypedImei, scanSerial, serial } from './texts.ts';

interface SerialFieldProps {
  /** Begins the test id of each control. */
  keyPrefix: string;
  value: string;
  onChange: (serial: string) => void;
  error?: string | undefined;
}

/** The serial number or IMEI of a device, typed or scanned from its label. */
export function SerialField({ keyPrefix, value, onChange, error }: SerialFieldProps) {
  const t = useText();
  const container = useContainer();
  async function scan() {
    const code = await scanWithCamera(container);
    if (code) onChange(code);
  }
  return (
    <CodeField
      label={t(serial)}
      value={value}
      onChange={onChange}
      error={error}
      helper={isMistypedImei(value) ? t(mistypedImei) : undefined}
      end={
        <IconButton label={t(scanSerial)} icon={mdiQrcodeScan} onPress={scan} testId={`${keyPrefix}-scan`} />
      }
      testId={`${keyPrefix}-serial`}
    />
  );
}
