/*
 * Shows one printer as a row with its icon, name, facts, a test button and a menu. The name and
 * the menu's edit action both push the path of the printer, while default and delete go to the
 * printers controller by id. The test button and the menu's test action share one `useAction`, so
 * they run the same job. Changes are not kept in the row: it draws the `printer` it is given.
 */
import {
  mdiDeleteOutline,
  mdiFileDocumentOutline,
  mdiLabelOutline,
  mdiPencilOutline,
  mdiPrinterOutline,
  mdiReceiptTextOutline,
  mdiStarOutline,
} from '@mdi/js';
import { type PrinterRole, printerConnections } from '#core/codes/printing.ts';
import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { deleteLabel, edit, more } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { MenuButton } from '#core/ui/menu/menu-button.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { PrinterProfile } from '#printing/printers/printer-profile.ts';
import { printersControllerProvider } from '#printing/printers/printers-controller.ts';
import { sendTestPage } from '../../data/send-test-page.ts';
import { printerPath } from '../../paths.ts';
import * as texts from '../../texts.ts';
import styles from './printer-row.module.css';

const setAsDefault = text('Définir par défaut', 'Set as default', 'تعيين كافتراضية');
/**
 * `{name}` is filled with the printer's name in `remove`, so it has to stay in the three
 * languages.
 */
const removePrinter = text(
  "Supprimer l'imprimante « {name} » de cet appareil ?",
  'Remove printer "{name}" from this device?',
  'حذف الطابعة «{name}» من هذا الجهاز؟',
);

/**
 * Typed as a full record, so a new printer role does not compile until it has an icon here.
 */
const icons: Readonly<Record<PrinterRole, string>> = {
  receipt: mdiReceiptTextOutline,
  label: mdiLabelOutline,
  a4: mdiFileDocumentOutline,
};

/** A printer with its details and buttons. Tapping the row opens it. */
export function PrinterRow({ printer }: { printer: PrinterProfile }) {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const controller = container.read(printersControllerProvider);
  // Its `busy` drives the spinner of the visible test button, also when the test was started from
  // the menu.
  const test = useAction(() => sendTestPage(container, printer));
  const open = () => navigator.push(printerPath(printer.id));

  async function remove(): Promise<void> {
    // The name can be written in another direction than the sentence around it, as a Latin name in
    // the Arabic question, so it goes in with its own direction.
    const title = t(removePrinter, { name: inOwnDirection(printer.name) });
    // Nothing is removed until the question is confirmed.
    if (await confirmDanger(container, { title })) await controller.remove(printer.id);
  }

  // The menu below leaves out “set as default” for the printer that already is the default. It
  // finds that action by comparing translated labels, so no other action may carry the same label.
  const actions = [
    { label: t(texts.testPage), icon: mdiPrinterOutline, onPress: test.run },
    { label: t(setAsDefault), icon: mdiStarOutline, onPress: () => controller.setDefault(printer.id) },
    { label: t(edit), icon: mdiPencilOutline, onPress: open },
    { label: t(deleteLabel), icon: mdiDeleteOutline, intent: 'danger', onPress: remove },
  ] as const;
  return (
    <SectionRow
      start={<Icon path={icons[printer.role]} size={24} />}
      label={
        <Row>
          <button type="button" className={styles.name} onClick={open}>
            <UserText>{printer.name}</UserText>
          </button>
          {printer.isDefault && <StatusBadge tone="inspected" size="s" label={t(texts.defaultPrinter)} />}
        </Row>
      }
      detail={useFacts(printer)}
      end={
        <>
          <IntentButton
            label={t(texts.testPage)}
            icon={mdiPrinterOutline}
            intent="print"
            variant="transparent"
            size="m"
            loading={test.busy}
            onPress={test.run}
            testId={`printer-test-${printer.id}`}
          />
          <MenuButton
            label={t(more)}
            actions={actions.filter(({ label }) => !printer.isDefault || label !== t(setAsDefault))}
            testId={`printer-menu-${printer.id}`}
          />
        </>
      }
      testId={`printer-${printer.id}`}
    />
  );
}

/** `Wi-Fi / réseau · 192.168.1.50 · 80 mm` */
function useFacts({ role, connection, address, paperWidthMm, labelSize }: PrinterProfile): string {
  const t = useText();
  // A fact that does not apply becomes false, or an empty value, and is left to `joinFacts`. The
  // paper width is given for receipt printers and the label size for label printers, so an A4
  // printer shows its connection and address at most.
  const facts = [
    t(printerConnections.labels[connection]),
    connection !== 'systemDialog' && address,
    role === 'receipt' && `${paperWidthMm} mm`,
    role === 'label' && labelSize,
  ];
  return joinFacts(facts);
}
