import { ExplainedError } from '#core/l10n/explained-error.ts';
import { noMobile } from '#core/phone/contact.ts';
import type { Container } from '#core/providers/index.ts';
import { customerDetailProvider, whatsappPhoneOf } from './customer-profile.ts';

/**
 * The number on which a customer reads WhatsApp by now. Lists, and quotes that were written some time ago, may know one that
 * has turned out to be a stranger's.
 */
export async function chatNumberOf(container: Container, customerId: string): Promise<string> {
  const customer = await container.load(customerDetailProvider(customerId));
  const found = customer && whatsappPhoneOf(customer);
  if (!found) throw new ExplainedError('NoNumberForMessages', noMobile);
  return found.phone;
}
