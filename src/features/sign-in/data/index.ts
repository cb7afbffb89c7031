// For the data and screens of other features, and for the server. No screen loads with it.

export { newPasswordProblems } from './new-password-problems.ts';
export { newPinProblems } from './new-pin-problems.ts';
export { phoneProblem } from './phone-problem.ts';
