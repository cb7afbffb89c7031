/*
 * Shows the photo of the seller's document and the seller's signature side by side. One provider,
 * made for the device, delivers both, and a fixed table says which entry of its data belongs to
 * which label. Each entry becomes a blurred picture, a text that it is missing, or a dash while
 * nothing is known about it. A failed load adds a banner that asks the same provider again.
 */
import { BlurredPicture, tapToShow } from '#core/files/pictures/blurred-picture.tsx';
import type { SellerDocumentKind } from '#core/files/records/seller-documents.ts';
import { useText } from '#core/l10n/language.ts';
import { connectionRequired, retry } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { sellerPapersProvider } from '../../data/seller/seller-papers.ts';
import { signature } from '../../texts.ts';
import * as texts from './texts.ts';

/**
 * The kind picks the entry in the provider's data, while the key only ends the test id. The order
 * here is the order on the screen.
 */
const papers: readonly {
  readonly kind: SellerDocumentKind;
  readonly key: string;
  readonly label: Text;
  readonly missing: Text;
}[] = [
  { kind: 'id_document', key: 'photo', label: texts.idPhoto, missing: texts.noPhoto },
  { kind: 'signature_intake', key: 'signature', label: signature, missing: texts.noSignature },
];

/** The seller's papers. They are blurred until somebody taps them, as customers can see the screen. */
export function SellerDocuments({ usedDeviceId }: { usedDeviceId: string }) {
  const t = useText();
  const container = useContainer();
  const provider = sellerPapersProvider(usedDeviceId);
  // Before the first answer there is no data. The empty object lets the lookups below give
  // undefined instead of throwing.
  const { status, data = {} } = useWatch(provider);
  const hasFailed = status === 'error';
  return (
    <Stack testId="seller-documents">
      <Row gap={4} align="start">
        {papers.map(({ kind, key, label, missing }) => {
          // Three cases: a value is shown as a picture, null means that there is no such paper and
          // shows its missing text, and undefined means not known yet and shows '—'.
          const paper = data[kind];
          return (
            <Stack key={kind} gap={1} testId={`seller-document-${key}`}>
              <Note>{t(label)}</Note>
              {paper ? (
                <BlurredPicture source={paper} label={t(label)} />
              ) : (
                <span>{paper === null ? t(missing) : '—'}</span>
              )}
            </Stack>
          );
        })}
      </Row>
      {hasFailed && (
        <Banner
          tone="warning"
          message={t(connectionRequired)}
          action={{
            label: t(retry),
            // Refreshes the very provider that is watched above, so a new answer shows up here
            // without further work.
            onPress: () => container.refresh(provider),
            testId: 'seller-documents-retry',
          }}
          testId="seller-documents-offline"
        />
      )}
      {Object.values(data).some(Boolean) && <Note>{t(tapToShow)}</Note>}
    </Stack>
  );
}
