/*
 * Shows the start problem screen once for each kind of explanation, so that the texts can be
 * compared side by side. The errors go through the real StartProblemView, and thus through the
 * same choice of text as in the app.
 */
import { NewerDatabaseException } from '#core/db/upgrade.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { DeviceLostError } from '#platform/host/device-lost.ts';
import {
  DatabaseKeyCorruptedException,
  DatabaseKeyLostException,
  KeyOutOfReachException,
  SqlCipherUnavailableException,
  SqlError,
} from '#platform/sql-engine.ts';
import { StartProblemView } from './start-problem-view.tsx';

/**
 * Made once, outside the component: StartProblemView looks up its text again whenever it gets
 * another error object. The last entry matches nothing known and shows the general text.
 */
const errors = [
  new DatabaseKeyLostException(),
  new DatabaseKeyCorruptedException(),
  new KeyOutOfReachException(),
  new SqlCipherUnavailableException(),
  new NewerDatabaseException(),
  new SqlError('sqlite error(SQLITE_NOTADB): file is not a database'),
  new SqlError('sqlite error(SQLITE_FULL): database or disk is full'),
  new DeviceLostError('locked'),
  new DeviceLostError('openElsewhere'),
  new DeviceLostError('takenOver'),
  new DeviceLostError('gone'),
  new Error('Something that nobody has thought of'),
];

export function StartProblemViewGallery() {
  // The text of the error is also the React key, so two entries must not read the same. The box
  // needs its fixed height, because strict containment ignores the size of what is inside.
  return errors.map((error) => (
    <Sample key={String(error)} name={String(error)} wide>
      {/* Takes the place of the whole window. */}
      <div style={{ contain: 'strict', height: 360 }}>
        <StartProblemView error={error} />
      </div>
    </Sample>
  ));
}
