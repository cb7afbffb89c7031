import { errorTexts } from '#core/l10n/error-texts.ts';
import { useText } from '#core/l10n/language.ts';
import { fieldsToFix } from '#core/l10n/messages.ts';
import { Banner } from './banner.tsx';

interface FormErrorBannerProps {
  /** How many fields are invalid. */
  count: number;
  /** What is wrong beyond the fields, such as what the server refused. */
  messages?: readonly string[];
  testId?: string;
}

/** Says by the buttons of a form what keeps it from being saved; nothing while it is fine. */
export function FormErrorBanner({ count, messages = [], testId }: FormErrorBannerProps) {
  const t = useText();
  if (count < 1 && messages.length === 0) return null;
  const headline = count < 1 ? t(errorTexts['errors.client.validation_failed']) : t(fieldsToFix, { count });
  const lines = [headline, ...messages.map((message) => `• ${message}`)];
  return <Banner tone="danger" message={lines.join('\n')} testId={testId} />;
}
