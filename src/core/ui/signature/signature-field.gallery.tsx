/*
 * Shows the signature field in two states: filled in and working, and empty with an error. In the
 * first, each change goes through `keep`, which updates the field and then renders the same lines
 * as a PNG below it. The second ignores changes, so it stays empty.
 */
import { useState } from 'react';
import { Sample } from '../gallery/sample.tsx';
import { type Signature, signaturePng } from './signature.ts';
import { SignatureField } from './signature-field.tsx';

const wave = Array.from({ length: 40 }, (_, index) => ({
  x: 20 + index * 5,
  y: 70 + 30 * Math.sin(index / 3),
}));

export function Signatures() {
  // The second line has a single point, which is drawn as a dot.
  const [signature, setSignature] = useState<Signature>([wave, [{ x: 240, y: 70 }]]);
  const [picture, setPicture] = useState('');
  const keep = async (drawn: Signature) => {
    setSignature(drawn);
    // Without points there are no smallest and largest coordinates to crop to, so `signaturePng`
    // is not called.
    const png = drawn.length > 0 ? await signaturePng(drawn) : new Uint8Array();
    setPicture(URL.createObjectURL(new Blob([png as Uint8Array<ArrayBuffer>])));
  };
  return (
    <>
      <Sample name="signed, with the picture that is kept of it" wide>
        <SignatureField
          label="Signature"
          padLabel="Signature area"
          value={signature}
          onChange={keep}
          testId="signature"
        />
        {picture && <img src={picture} alt="" />}
      </Sample>
      <Sample name="missing" wide>
        <SignatureField
          label="Signature"
          padLabel="Signature area"
          value={[]}
          onChange={() => {}}
          required
          error="La signature du client est obligatoire."
        />
      </Sample>
    </>
  );
}
