// What was deleted is overwritten: nothing of a user who logged out stays behind in the file.
export const PRAGMAS = 'pragma secure_delete = on; pragma cache_size = -8000;';
