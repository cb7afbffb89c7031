/*
 * Lists the phone, WhatsApp, email and opening hours of support, with a row for each one that
 * exists. The data comes from supportContactProvider, and hoursIn picks the hours to show.
 * Pressing a contact row opens a call, a chat or an email; the hours only inform.
 */
import { mdiChatOutline, mdiClockOutline, mdiEmailOutline, mdiPhoneOutline } from '@mdi/js';
import { isolate } from '#core/l10n/isolate.ts';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import * as words from '#core/l10n/words.ts';
import { callPhone, openEmail, openWhatsApp } from '#core/phone/contact.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { supportContactProvider } from '../../data/support-api.ts';
import { hoursIn } from '../../data/support-contact.ts';
import * as texts from './texts.ts';

/** The other ways to reach support. Hidden until they are loaded. */
export function ContactCard() {
  const t = useText();
  const format = useFormats();
  const language = useLanguage();
  const container = useContainer();
  // Undefined until the first answer has arrived, so the card takes no space before that.
  const contact = useWatch(supportContactProvider).data;
  if (!contact) return null;
  const { phone, whatsapp, email } = contact;
  // With hours in French and English only, a user who reads Arabic gets the French ones.
  const hours = hoursIn(language, contact);
  // An answer may have none of these, since readContact accepts missing fields and drops blank
  // hours. Without this line, the section would show its title above nothing.
  if (!phone && !whatsapp && !email && !hours) return null;
  return (
    <Section title={t(texts.reachUs)} testId="support-contact">
      {phone && (
        <SectionRow
          start={<Icon path={mdiPhoneOutline} />}
          label={format.phone(phone)}
          detail={t(words.phone)}
          onPress={() => callPhone(container, phone)}
          testId="support-contact-phone"
        />
      )}
      {whatsapp && (
        <SectionRow
          start={<Icon path={mdiChatOutline} />}
          label={format.phone(whatsapp)}
          detail={t(texts.whatsapp)}
          onPress={() => openWhatsApp(container, whatsapp)}
          testId="support-contact-whatsapp"
        />
      )}
      {email && (
        <SectionRow
          start={<Icon path={mdiEmailOutline} />}
          label={isolate(email)}
          detail={t(texts.email)}
          onPress={() => openEmail(container, email)}
          testId="support-contact-email"
        />
      )}
      {hours && <SectionRow start={<Icon path={mdiClockOutline} />} label={hours} detail={t(texts.hours)} />}
    </Section>
  );
}
