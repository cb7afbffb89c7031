/*
 * Sends a test page or a test label to one printer and tells the result in a snack. The role of
 * the printer decides which of the two is built. The dispatcher then gets it directly, without a
 * PrintSubject or PrintRun, and its status selects the message. After a failure, the snack offers
 * to send what is left.
 */
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { retry } from '#core/l10n/messages.ts';
import { languageProvider, screenTextProvider } from '#core/l10n/screen-language.ts';
import { text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import type { Container } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import type { PrinterProfile } from '#printing/printers/printer-profile.ts';
import { printDispatcherProvider } from '#printing/send/dispatcher-provider.ts';
import type { Printable } from '#printing/send/print-dispatcher.ts';
import { connectionUnsupported, notPrintedOn } from '../texts.ts';
import { testLabels, testPageDocument } from './test-page.ts';

const sent = text(
  'Page de test envoyée à {name}.',
  'Test page sent to {name}.',
  'أُرسلت صفحة الاختبار إلى {name}.',
);

interface TestOptions {
  /** Whether the printer has unsaved changes. */
  readonly isDraft?: boolean;
}

/** Prints a test page, and tells the user the result. It is not counted as a print. */
export async function sendTestPage(
  container: Container,
  printer: PrinterProfile,
  options: TestOptions = {},
): Promise<void> {
  const language = container.read(languageProvider);
  const now = container.read(clockProvider)();
  const isLabel = printer.role === 'label';
  const output = isLabel ? testLabels(printer, language) : testPageDocument(printer, language, now);
  await send(container, printer, [{ output }], options);
}

async function send(
  container: Container,
  printer: PrinterProfile,
  printables: readonly Printable[],
  options: TestOptions,
): Promise<void> {
  const t = container.read(screenTextProvider);
  const name = inOwnDirection(printer.name);
  // Spreading the options passes isDraft on to the dispatcher, also on a retry.
  const job = { printer, printables, ...options };
  const { status, rest, error } = await container.read(printDispatcherProvider).print(job);
  if (status === 'sent') showSnack(container, t(sent, { name }));
  if (status === 'unavailable') showSnack(container, t(connectionUnsupported));
  // A cancelled print ends here without a message, since neither condition above matches it.
  if (status !== 'failed') return;
  noteFailure(container, error);
  // Takes the rest instead of all printables, so that nothing printed is repeated. The page is not
  // built again and keeps the time of the first attempt. A retry that fails offers the next one.
  const again = () => send(container, printer, rest, options);
  showSnack(container, t(notPrintedOn, { name }), { action: { label: t(retry), onPress: again } });
}
