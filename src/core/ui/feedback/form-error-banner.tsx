import { useText } from '#core/l10n/language.ts';
import { plural } from '#core/l10n/plural.ts';
import { text } from '#core/l10n/text.ts';
import { Banner } from './banner.tsx';

const fieldsToFix = plural(
  { one: '{count} champ à corriger', other: '{count} champs à corriger' },
  { one: '{count} field to fix', other: '{count} fields to fix' },
  {
    zero: 'لا توجد حقول للتصحيح',
    one: 'حقل واحد يحتاج إلى تصحيح',
    two: 'حقلان يحتاجان إلى تصحيح',
    few: '{count} حقول تحتاج إلى تصحيح',
    many: '{count} حقلًا يحتاج إلى تصحيح',
    other: '{count} حقل يحتاج إلى تصحيح',
  },
);
const someInvalid = text(
  'Certains champs sont invalides. Corrigez-les puis réessayez.',
  'Some fields are invalid. Fix them and try again.',
  'بعض الحقول غير صالحة. صحّحها ثم حاول مرة أخرى.',
);

interface FormErrorBannerProps {
  /** How many fields are invalid. */
  count: number;
  /** What is wrong beyond the fields, such as what the server refused. */
  messages?: readonly string[];
  testId?: string;
}

/** Says above a form what keeps it from being saved; nothing while it is fine. */
export function FormErrorBanner({ count, messages = [], testId }: FormErrorBannerProps) {
  const t = useText();
  if (count < 1 && messages.length === 0) return null;
  const headline = count < 1 ? t(someInvalid) : t(fieldsToFix, { count });
  const lines = [headline, ...messages.map((message) => `• ${message}`)];
  return <Banner tone="danger" message={lines.join('\n')} testId={testId} />;
}
