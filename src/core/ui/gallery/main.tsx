/*
 * Starts the gallery in the browser. Language and theme come from the address and go into
 * preferences held in memory, which the tree below reads through one container.
 */
import { createRoot } from 'react-dom/client';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { ContainerScope } from '#core/providers/react.tsx';
import { memoryPreferencesStore } from '#platform/preferences-store.ts';
import { SnackHost } from '../feedback/snack-host.tsx';
import { ModalHost } from '../modal/modal-host.tsx';
import { DocumentLook } from '../theme/document-look.tsx';
import { Gallery } from './gallery.tsx';

/**
 * A default applies only if the parameter is absent: `?lang=` gives an empty string, and of a
 * repeated parameter the last counts.
 */
const { lang = 'fr', theme = 'system' } = Object.fromEntries(new URLSearchParams(location.search));
const preferences = memoryPreferencesStore({ 'app.locale': lang, 'app.theme_mode': theme });
const container = new Container([override(preferencesStoreProvider, () => preferences)]);

createRoot(document.getElementById('root')!).render(
  <ContainerScope container={container}>
    <DocumentLook>
      <Gallery />
      <ModalHost />
      <SnackHost />
    </DocumentLook>
  </ContainerScope>,
);
