/*
 * Lets the user pick a printer from those found over one connection. findPrinter opens the dialog,
 * which watches a provider for that connection; the provider asks the matching printer socket to
 * search. Pressing a row closes the dialog with that printer, and this becomes the result of the
 * promise. A connection without a socket gives an empty list, not an error.
 */
import { mdiInformationOutline, mdiPrinterOutline } from '@mdi/js';
import { printerSocketsProvider } from '#core/device/capabilities.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { type Container, family, live } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { PrinterSockets } from '#platform/device.ts';
import type { DiscoveredPrinter } from '#platform/printer-socket.ts';

const searching = text('Recherche…', 'Searching…', 'جارٍ البحث…');
const nothingFound = text('Aucune imprimante trouvée.', 'No printer found.', 'لم يتم العثور على أي طابعة.');
const pairFirst = text(
  "Appairez d'abord l'imprimante dans les réglages Bluetooth du téléphone.",
  "Pair the printer first in the phone's Bluetooth settings.",
  'قم أولًا بإقران الطابعة من إعدادات بلوتوث الهاتف.',
);

/**
 * Shared with usb below, so that a title exists for that connection too, although the connection
 * fields show no search button for it.
 */
const searchNetwork = text('Rechercher sur le réseau', 'Search the network', 'البحث في الشبكة');

/** The title of a search, by connection. */
export const searchLabels = {
  bluetooth: text('Imprimantes appairées', 'Paired printers', 'الطابعات المقترنة'),
  windowsSpooler: text('Imprimantes installées', 'Installed printers', 'الطابعات المثبتة'),
  network: searchNetwork,
  usb: searchNetwork,
};

/**
 * Comes from the keys of the socket map, so a connection added there also needs a title in
 * searchLabels.
 */
type Connection = keyof PrinterSockets;

/** Each opening of the dialog has its own search. Printers that are found after closing are ignored. */
const foundPrintersProvider = family((connection: Connection) =>
  live('foundPrinters', async (ref) => (await ref.read(printerSocketsProvider)[connection]?.find()) ?? []),
);

/** Searches for printers, and resolves to the one that the user chooses. */
export function findPrinter(
  container: Container,
  connection: Connection,
): Promise<DiscoveredPrinter | undefined> {
  // The dialog hands back its result through useClose, so the type given there has to match the
  // one promised here.
  return showModal(container, <FindPrinterDialog connection={connection} />);
}

function FindPrinterDialog({ connection }: { connection: Connection }) {
  const t = useText();
  const close = useClose<DiscoveredPrinter>();
  const found = useWatch(foundPrintersProvider(connection));
  // There is no data while the search runs, hence the empty list. Any status other than loading
  // draws the list, so a search that ends without data shows the same text as one that finds
  // nothing.
  const printers = found.data ?? [];
  // Rows are keyed by address, since two printers of the same model can share a name. The address
  // is isolated so that its parts keep their order in Arabic text. The pairing hint stays below
  // the list even when printers were found, because the one that the user wants may not be paired
  // yet.
  return (
    <ModalScaffold title={t(searchLabels[connection])}>
      {found.status === 'loading' ? (
        <Row>
          <Spinner />
          {t(searching)}
        </Row>
      ) : (
        <Stack testId="printer-discovery">
          <Section empty={printers.length === 0 && t(nothingFound)}>
            {printers.map((printer) => (
              <SectionRow
                key={printer.address}
                start={<Icon path={mdiPrinterOutline} size={24} />}
                label={printer.name}
                detail={isolate(printer.address)}
                onPress={() => close(printer)}
              />
            ))}
          </Section>
          {connection === 'bluetooth' && (
            <Row>
              <Icon path={mdiInformationOutline} />
              {t(pairFirst)}
            </Row>
          )}
        </Stack>
      )}
    </ModalScaffold>
  );
}
