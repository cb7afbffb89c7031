/*
 * Shows the ways to reach a customer: a row for each phone number with its buttons, then the
 * email, place and tags. ContactCard decides what there is to show and which numbers offer
 * WhatsApp. PhoneRow formats a number and gives each button the function that opens it, and Way
 * calls that function with the container.
 */
import { mdiMessageTextOutline, mdiPhoneOutline, mdiWhatsapp } from '@mdi/js';
import { contactOutcomes } from '#core/codes/contacts.ts';
import { listed } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { call } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { callPhone, openSms, openWhatsApp } from '#core/phone/contact.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { type CustomerPhone, type CustomerProfile, whatsappPhoneOf } from '../../data/customer-profile.ts';
import styles from './contact-card.module.css';

/** The phone numbers and the address of a customer. */
export function ContactCard({ customer }: { customer: CustomerProfile }) {
  const { phones, email, address, city, wilaya, tags } = customer;
  const place = listed([address, city, wilaya]);
  // This number gets a WhatsApp button even if it isn't marked as one. The rows compare it by
  // identity, so it must be an element of customer.phones itself: a copy with equal values would
  // not match.
  const onWhatsApp = whatsappPhoneOf(customer);
  const hasMore = Boolean(email || place || tags.length > 0);
  // Leaves out the whole section instead of showing an empty one. A single tag is enough to keep
  // it.
  if (phones.length === 0 && !hasMore) return null;
  return (
    <Section testId="customer-contact">
      {phones.map((phone) => (
        <PhoneRow key={phone.id} phone={phone} hasWhatsApp={phone.isWhatsapp || phone === onWhatsApp} />
      ))}
      {hasMore && (
        <div className={styles.more}>
          {email && <Note size="m">{email}</Note>}
          {place && (
            <p dir="auto" className={styles.place}>
              {place}
            </p>
          )}
          {tags.length > 0 && (
            <p className={styles.tags}>
              {tags.map((tag) => (
                <bdi key={tag} className={styles.tag}>
                  {tag}
                </bdi>
              ))}
            </p>
          )}
        </div>
      )}
    </Section>
  );
}

/**
 * A number flagged as wrong says so below it but keeps its buttons, so it can still be tried.
 */
function PhoneRow({ phone, hasWhatsApp }: { phone: CustomerPhone; hasWhatsApp: boolean }) {
  const t = useText();
  const format = useFormats();
  // For display only. The buttons get the number as stored, not this formatted text.
  const number = format.phone(phone.phone);
  return (
    <SectionRow
      label={phone.isPrimary ? <strong>{number}</strong> : number}
      detail={phone.flaggedWrongNumberAt !== null && t(contactOutcomes.labels.wrong_number)}
      end={
        <span className={styles.ways}>
          <Way label={t(call)} icon={mdiPhoneOutline} open={callPhone} phone={phone.phone} />
          <Way label="SMS" icon={mdiMessageTextOutline} open={openSms} phone={phone.phone} />
          {hasWhatsApp && <Way label="WhatsApp" icon={mdiWhatsapp} open={openWhatsApp} phone={phone.phone} />}
        </span>
      }
      testId={`phone-${phone.id}`}
    />
  );
}

interface WayProps {
  label: string;
  icon: string;
  /**
   * callPhone, openSms and openWhatsApp are passed in directly, so a new way of contact needs a
   * function that takes the container first and the number second.
   */
  open: (container: Container, phone: string) => void;
  phone: string;
}

function Way({ label, icon, open, phone }: WayProps) {
  const container = useContainer();
  return (
    <IconButton
      label={label}
      icon={icon}
      size="m"
      intent="communicate"
      onPress={() => open(container, phone)}
    />
  );
}
