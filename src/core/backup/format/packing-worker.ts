/*
 * Answers packing steps in a worker, which holds one archive's state.
 */
import { doJobs } from '#platform/run-in-worker.ts';
import { packingHand } from './packing-hand.ts';

doJobs(packingHand());
