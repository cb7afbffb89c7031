/*
 * Gallery samples of the loading shapes: three rows, three cards, and a detail page with two
 * sections below its header.
 */
import { Sample } from '../gallery/sample.tsx';
import { Skeleton } from './skeleton.tsx';

export function Skeletons() {
  return (
    <>
      <Sample name="list" wide>
        <Skeleton variant="list" count={3} />
      </Sample>
      <Sample name="cards" wide>
        <Skeleton variant="cards" count={3} />
      </Sample>
      <Sample name="detail" wide>
        <Skeleton variant="detail" count={2} />
      </Sample>
    </>
  );
}
