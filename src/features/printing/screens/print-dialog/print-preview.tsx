import { useEffect, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { useContainer } from '#core/providers/react.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import type { DocumentPrintSettings } from '#documents/print-settings.ts';
import { PagePicture } from '#printing/preview/page-picture.tsx';
import type { TicketPaper } from '#printing/ticket/ticket-sheet.ts';
import type { PrintSubject } from '../../data/print-subject.ts';
import styles from './print-preview.module.css';
import { noPreview, preparing, preview } from './texts.ts';

interface PrintPreviewProps {
  subject: PrintSubject;
  settings: DocumentPrintSettings;
  /** The paper of a receipt printer that prints documents as pictures. Undefined for all others. */
  roll: TicketPaper | undefined;
}

/** Shows what will be printed. The previous pages stay visible until the new ones are drawn. */
export function PrintPreview({ subject, settings, roll }: PrintPreviewProps) {
  const t = useText();
  const container = useContainer();
  const [pages, setPages] = useState<readonly HTMLCanvasElement[] | 'failed'>();
  useEffect(() => {
    let isCurrent = true;
    const show = (drawn: typeof pages) => isCurrent && setPages(drawn);
    draw(subject, settings, roll).then(show, (error) => {
      noteFailure(container, error);
      show('failed');
    });
    return () => {
      isCurrent = false;
    };
  }, [container, subject, settings, roll]);
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: so that the arrow keys can scroll it
    <section className={styles.frame} tabIndex={0} aria-label={t(preview)} data-testid="print-preview">
      {pages === undefined && <Note>{t(preparing)}</Note>}
      {pages === 'failed' && <Note testId="print-preview-error">{t(noPreview)}</Note>}
      {Array.isArray(pages) &&
        // biome-ignore lint/suspicious/noArrayIndexKey: a page has nothing but its place
        pages.map((picture, index) => <PagePicture key={index} picture={picture} />)}
    </section>
  );
}

async function draw(subject: PrintSubject, settings: DocumentPrintSettings, roll: TicketPaper | undefined) {
  const [{ pagePictures }, output] = await Promise.all([
    import('#printing/preview/page-pictures.ts'),
    subject.write(settings),
  ]);
  return pagePictures(output, roll);
}
