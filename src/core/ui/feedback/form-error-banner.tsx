import { useText } from '#core/l10n/language.ts';
import { fieldsToFix } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { Banner } from './banner.tsx';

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
