import { useEffect, useState } from 'react';
import type { DocumentOutput } from '#documents/document.ts';
import type { TicketPaper } from '../ticket/ticket-sheet.ts';
import { PagePicture } from './page-picture.tsx';
import { pagePictures } from './page-pictures.ts';

/** Shows a printed document in the gallery. */
export function Paper({
  printable,
  roll,
}: {
  printable: DocumentOutput;
  /** Shows it as a receipt printer with this paper prints it. */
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
