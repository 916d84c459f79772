/*
 * Follows the making of a discussion with the shared creation reducer.
 */
import { CREATE_DISCUSSION } from '../actionTypes';
import { createCreationReducer } from './creation';

export default createCreationReducer(CREATE_DISCUSSION);
