/*
 * Shows the form for a new printer in the gallery, with sockets held in memory in place of the
 * device's own.
 */
import { printerSocketsProvider } from '#core/device/capabilities.ts';
import { override } from '#core/providers/index.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { ModalHost } from '#core/ui/modal/modal-host.tsx';
import { memoryPrinterSocket } from '#platform/printer-socket.ts';
import { PrinterEditorScreen } from './printer-editor-screen.tsx';

/**
 * The editor takes its offered connections from these keys, so they must be connection names. Each
 * search returns the list given here.
 */
const sockets = {
  network: memoryPrinterSocket([{ name: '192.168.1.50:9100', address: '192.168.1.50:9100' }]),
  bluetooth: memoryPrinterSocket([{ name: 'MTP-II', address: '66:22:B4:1F:8A:05' }]),
};

export function PrinterEditor() {
  // The modal host is inside the sample app so that the search dialog sees the same overridden
  // sockets.
  return (
    <Sample name="on a device with Bluetooth; each search finds a printer" wide>
      <SampleApp overrides={[override(printerSocketsProvider, () => sockets)]}>
        <Screen height={900}>
          <PrinterEditorScreen />
        </Screen>
        <ModalHost />
      </SampleApp>
    </Sample>
  );
}
