// What other features may use of this one.

export { DigitsField } from './components/code/digits-field.tsx';
export { OtpCodeStep } from './components/code/otp-code-step.tsx';
export { NewPasswordFields } from './components/password/new-password-fields.tsx';
export { passwordsNotSame } from './components/password/texts.ts';
export { SubmitButton } from './components/submit-button.tsx';
export { newPasswordProblems } from './data/new-password-problems.ts';
export { newPinProblems } from './data/new-pin-problems.ts';
export { phoneProblem } from './data/phone-problem.ts';
export { getCode } from './texts.ts';
