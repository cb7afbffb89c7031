export { supportPath, ticketPath } from './paths.ts';
