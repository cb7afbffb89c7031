import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import styles from './blurred-picture.module.css';
import { Picture } from './picture.tsx';

/** Also shown below the blurred pictures. */
export const tapToShow = text(
  "Floutée en aperçu · touchez pour l'afficher",
  'Blurred preview · tap to show',
  'مموّهة في المعاينة · المس للعرض',
);

/**
 * A small picture of personal papers, blurred until somebody taps it. Another tap blurs it again.
 *
 *     <BlurredPicture source={signature} label={t(signatureLabel)} />
 */
export function BlurredPicture({ source, label }: { source: Uint8Array | string; label: string }) {
  const t = useText();
  const [isShown, setShown] = useState(false);
  return (
    <button
      type="button"
      className={styles.frame}
      aria-label={isShown ? label : `${label}. ${t(tapToShow)}`}
      onClick={() => setShown(!isShown)}
    >
      <span
        className={isShown ? styles.shown : styles.blurred}
        data-testid={isShown ? undefined : 'seller-document-blurred'}
      >
        <Picture source={source} label="" cropped />
      </span>
    </button>
  );
}
