/*
 * Draws the brand side of the sign-in page: a mark, the name, the tagline and a list of points.
 * `AuthLayout` renders it for the desktop form factor only. The texts are made once in all three
 * languages, and `t` picks the words at each render.
 */
import { mdiCheckCircle, mdiWrench } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Icon } from '../icon.tsx';
import styles from './brand-panel.module.css';

export const tagline = text(
  'Gérez votre atelier de réparation, même sans internet.',
  'Run your repair shop, even without internet.',
  'أدِر ورشة التصليح الخاصة بك، حتى بدون إنترنت.',
);
/**
 * Shown in this order. The English wording is also the React key of its list item, so no two
 * points may share it.
 */
const points = [
  text(
    "Fiche, étiquette et reçu en moins d'une minute",
    'Job sheet, label and receipt in under a minute',
    'ملف الجهاز والملصق والوصل في أقل من دقيقة',
  ),
  text(
    'Clients prévenus par SMS ou WhatsApp',
    'Customers notified by SMS or WhatsApp',
    'إبلاغ الزبائن عبر SMS أو WhatsApp',
  ),
  text(
    'Fonctionne hors ligne, se synchronise après',
    'Works offline, syncs afterwards',
    'يعمل بدون إنترنت ويتزامن لاحقًا',
  ),
];

/** What the product offers, next to the sign-in form on wide screens. */
export function BrandPanel() {
  const t = useText();
  return (
    <aside className={styles.panel} data-testid="auth.brand">
      <div className={styles.content}>
        <span className={styles.mark}>
          <Icon path={mdiWrench} size={28} />
        </span>
        <p className={styles.name}>Tolvanix</p>
        <p className={styles.tagline}>{t(tagline)}</p>
        <ul className={styles.points}>
          {points.map((point) => (
            <li key={point.en}>
              <Icon path={mdiCheckCircle} />
              {t(point)}
            </li>
          ))}
        </ul>
      </div>
    </aside>
  );
}
