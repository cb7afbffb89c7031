/*
 * Shows the unlock field without a lock, with a PIN and with a pattern, each sample keeping the
 * entry in its own state because the field leaves that to its caller.
 */
import { useState } from 'react';
import type { SecretType } from '#core/codes/devices.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { UnlockSecretField } from './unlock-secret-field.tsx';

export function Secrets() {
  return (
    <>
      <Secret name="none" type={null} value="" />
      <Secret name="a PIN" type="pin" value="2580" />
      <Secret name="half a pattern" type="pattern" value="1-2-5" />
    </>
  );
}

function Secret({ name, ...initial }: { name: string; type: SecretType | null; value: string }) {
  // Type and value are replaced together, just as the field reports them.
  const [secret, setSecret] = useState(initial);
  return (
    <Sample name={name} wide>
      <UnlockSecretField
        keyPrefix={name}
        type={secret.type}
        code={{ value: secret.value, error: '', isSecret: true }}
        onChange={(type, value) => setSecret({ type, value })}
      />
    </Sample>
  );
}
