import { useEffect, useState } from 'react';
import type { DocumentOutput } from '#documents/document.ts';
import type { TicketPaper } from '../ticket/ticket-sheet.ts';
import { PagePicture } from './page-picture.tsx';
import { pagePictures } from './page-pictures.ts';

/** A document as it comes out, for the gallery. */
export function Paper({
  printable,
  roll,
}: {
  printable: DocumentOutput;
  /** As it comes out of a receipt printer. */
  roll?: TicketPaper;
}) {
  const [pictures, setPictures] = useState<HTMLCanvasElement[]>([]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what a sample shows does not change
  useEffect(() => {
    void pagePictures(printable, roll).then(setPictures);
  }, []);
  return pictures.map((picture, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: pages have no other name
    <div key={index} style={{ width: picture.width }}>
      <PagePicture picture={picture} />
    </div>
  ));
}
