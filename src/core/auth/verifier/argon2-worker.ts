/*
 * Runs argon2 inside a worker, for the jobs sent to it.
 */
import { doJobs } from '#platform/run-in-worker.ts';
import { argon2 } from './argon2.ts';

doJobs(argon2);
