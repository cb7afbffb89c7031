import { useText } from '#core/l10n/language.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import type { IntakeDeviceDraft } from '../../data/intake/intake-form-state.ts';
import styles from './identity-fields.module.css';
import { SerialField } from './serial-field.tsx';
import * as texts from './texts.ts';

interface IdentityFieldsProps {
  device: FormFields<IntakeDeviceDraft>;
  /** Begins the test id of each field. */
  keyPrefix: string;
}

/** Which device of its kind it is. */
export function IdentityFields({ device, keyPrefix }: IdentityFieldsProps) {
  const t = useText();
  return (
    <div className={styles.identity}>
      <TextField {...device.field('brand')} label={t(texts.brand)} testId={`${keyPrefix}-brand`} />
      <TextField {...device.field('model')} label={t(texts.model)} testId={`${keyPrefix}-model`} />
      <TextField {...device.field('color')} label={t(texts.color)} testId={`${keyPrefix}-color`} />
      <SerialField {...device.field('serial')} keyPrefix={keyPrefix} />
    </div>
  );
}
