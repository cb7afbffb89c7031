/*
 * Lets the user walk through the folders of the device and resolves to the path of the one they
 * choose. The only state is the path of the opened folder: pressing a folder or the row for its
 * parent replaces it, and the view provider is then watched for the new path. Nothing is saved
 * here, so the caller decides what to do with the result.
 */
import { mdiArrowUp, mdiFolderOutline } from '@mdi/js';
import { useState } from 'react';
import { folderViewProvider } from '#core/backup/folder-view.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import * as texts from './texts.ts';

/** Lets the user choose a folder of this device, starting with the current one. Resolves to its path. */
export function pickFolder(container: Container, chosen: string | undefined): Promise<string | undefined> {
  // Resolves to undefined if the dialog closes without a choice, so callers must not take
  // undefined for a folder.
  return showModal<string>(container, <FolderDialog chosen={chosen} />, { fullScreenOnPhone: true });
}

function FolderDialog({ chosen }: { chosen: string | undefined }) {
  const t = useText();
  const close = useClose<string>();
  // The current folder is only the starting point. Undefined stands for the top level, where
  // neither a path nor a way up is shown.
  const [opened, open] = useState(chosen);
  const { status, data: view } = useWatch(folderViewProvider(opened));
  // Until a view is there, path is undefined and folders is empty, so the markup needs no further
  // checks. The main button gets its handler only with a path from the view, so what is chosen is
  // a folder that the device could show, not merely the one asked for. A view without a parent
  // leads back to the top level, because open then receives undefined. The text about no folders
  // waits for the data status, so it cannot appear during loading or next to an error.
  const { path, parent, folders = [] } = view ?? {};
  return (
    <ModalScaffold
      title={t(texts.folder)}
      primaryLabel={t(texts.chooseThisFolder)}
      onPrimary={path === undefined ? undefined : () => close(path)}
      testIds={{ primary: 'folder-choose' }}
    >
      <Stack>
        {opened !== undefined && <Note size="m">{isolate(opened)}</Note>}
        <Section>
          {opened !== undefined && (
            <SectionRow
              start={<Icon path={mdiArrowUp} size={24} />}
              label={t(texts.folderAbove)}
              onPress={() => open(parent)}
              testId="folder-above"
            />
          )}
          {status === 'loading' && !view && <Skeleton variant="list" count={3} padding={0} />}
          {status === 'error' && (
            <Note tone="danger" size="m" testId="folder-not-opened">
              {t(texts.folderNotOpened)}
            </Note>
          )}
          {status === 'data' && folders.length === 0 && <Note size="m">{t(texts.noFolders)}</Note>}
          {folders.map((folder) => (
            <SectionRow
              key={folder.path}
              start={<Icon path={mdiFolderOutline} size={24} />}
              label={isolate(folder.name)}
              onPress={() => open(folder.path)}
            />
          ))}
        </Section>
      </Stack>
    </ModalScaffold>
  );
}
