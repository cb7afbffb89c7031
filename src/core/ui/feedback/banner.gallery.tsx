/*
 * Gallery samples of the banners, with one example message per tone in three languages. The first
 * sample walks through the tones, the second adds an action, a dismiss button and an icon of its
 * own, and the third shows the summary above a form's buttons. The messages are translated at
 * render, so the samples follow the chosen language.
 */
import { mdiCloudOffOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { retry } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '../gallery/sample.tsx';
import { Banner, type BannerTone } from './banner.tsx';
import { FormErrorBanner } from './form-error-banner.tsx';

/**
 * The `Record` type makes a tone without a message a compile error, so a new tone has to get its
 * sample here. The order of the keys is the order on the page.
 */
const messages: Record<BannerTone, ReturnType<typeof text>> = {
  info: text(
    "Une nouvelle version est prête. Elle s'installera au prochain démarrage.",
    'A new version is ready. It installs at the next start.',
    'إصدار جديد جاهز، سيتم تثبيته عند التشغيل القادم.',
  ),
  success: text(
    'La sauvegarde de ce soir est terminée.',
    "Tonight's backup is done.",
    'اكتمل النسخ الاحتياطي لهذه الليلة.',
  ),
  warning: text(
    'Ce numéro existe déjà : Karim Boudiaf',
    'This number already exists: Karim Boudiaf',
    'هذا الرقم موجود بالفعل: كريم بوضياف',
  ),
  danger: text(
    "Le paiement n'a pas été enregistré. Vérifiez la caisse, puis réessayez.",
    'The payment was not recorded. Check the cash register, then try again.',
    'لم يتم تسجيل الدفعة. تحقق من الصندوق ثم أعد المحاولة.',
  ),
  neutral: text(
    'Vous travaillez hors ligne. Tout est gardé sur cet appareil et partira dès que le réseau revient.',
    'You are working offline. Everything is kept on this device and leaves once the network is back.',
    'أنت تعمل دون اتصال. كل شيء محفوظ على هذا الجهاز وسيُرسل عند عودة الشبكة.',
  ),
};

export function Banners() {
  const t = useText();
  // `Object.keys` returns plain strings, hence the cast; it holds as long as `messages` has no
  // keys besides the tones.
  const tones = Object.keys(messages) as BannerTone[];
  // `Banner` renders its dismiss button only if it gets a handler, so the samples pass one that
  // does nothing.
  const nothing = () => {};
  return (
    <>
      <Sample name="tones" wide>
        {tones.map((tone) => (
          <div key={tone} style={{ marginBlockEnd: 8 }}>
            <Banner tone={tone} message={t(messages[tone])} />
          </div>
        ))}
      </Sample>
      <Sample name="action, dismiss" wide>
        <Banner tone="danger" message={t(messages.danger)} action={{ label: t(retry), onPress: nothing }} />
        <br />
        <Banner tone="success" message={t(messages.success)} onDismiss={nothing} />
        <br />
        <Banner
          tone="neutral"
          icon={mdiCloudOffOutline}
          message={t(messages.neutral)}
          action={{ label: t(retry), onPress: nothing }}
          onDismiss={nothing}
        />
      </Sample>
      <Sample name="a form that cannot be saved" wide>
        <FormErrorBanner count={2} messages={[t(messages.warning)]} />
      </Sample>
    </>
  );
}
