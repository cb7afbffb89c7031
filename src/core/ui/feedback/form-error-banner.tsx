import { errorTexts } from '#core/l10n/error-texts.ts';
import { useText } from '#core/l10n/language.ts';
import { fieldsToFix } from '#core/l10n/messages.ts';
import { Banner } from './banner.tsx';

interface FormErrorBannerProps {
  /** The number of invalid fields. */
  count: number;
  /** Problems that concern no field, such as a refusal by the server. */
  messages?: readonly string[];
  testId?: string;
}

/** Tells, next to a form's buttons, why it cannot be saved. Nothing is shown without a problem. */
export function FormErrorBanner({ count, messages = [], testId }: FormErrorBannerProps) {
  const t = useText();
  if (count < 1 && messages.length === 0) return null;
  const headline = count < 1 ? t(errorTexts['errors.client.validation_failed']) : t(fieldsToFix, { count });
  const lines = [headline, ...messages.map((message) => `• ${message}`)];
  return <Banner tone="danger" message={lines.join('\n')} testId={testId} />;
}
